/*
 * Holds the gallery's sample texts as a table fixed at compile time, so they need no loading. Each
 * row joins a key to the same text in three languages, and a reader picks the row by its key and
 * then the text by a language number. That number also indexes LANGUAGES, so the codes there and
 * the texts in each row have to keep the same order.
 */
#pragma once

#include <array>
#include <string_view>

/// The texts of the pages, in the languages whose scripts differ most.
struct GalleryText {
	// The end of a label's full key. The lookup puts a dot before it, so a label key
	// `page.level.up` fits the row `level.up`, while `page.mylevel.up` doesn't.
	std::string_view key;
	// English, Korean and Thai, in the order of LANGUAGES. A row with fewer texts still compiles
	// and leaves the others empty.
	std::array<std::string_view, 3> texts;
};
// A further language needs its code here, a larger size for both arrays and one more text in every
// row.
constexpr std::array<std::string_view, 3> LANGUAGES = {"en", "ko", "th"};
// No key is the dotted end of another one, so a label fits one row at most. A new key should keep
// to that, since the lookup doesn't stop at its first match.
constexpr GalleryText GALLERY_TEXTS[] = {
    {"level.up", {"Level Up", "레벨 업", "เลเวลอัป"}},
    {"controls", {"Controls", "컨트롤", "ปุ่มควบคุม"}},
    {"lists", {"Lists", "목록", "รายการ"}},
    {"texts", {"Texts", "텍스트", "ข้อความ"}},
    {"figures", {"Figures", "캐릭터", "ตัวละคร"}},
    {"moves", {"Movements", "동작", "ท่าทาง"}},
    {"things", {"Things", "아이템", "ไอเทม"}},
    {"cancel", {"Cancel", "취소", "ยกเลิก"}},
    {"upgrade", {"Upgrade", "강화", "อัปเกรด"}},
    {"delete", {"Delete", "삭제", "ลบ"}},
    {"search", {"Search by name", "이름으로 검색", "ค้นหาด้วยชื่อ"}},
    {"damage", {"Show damage numbers", "피해량 표시", "แสดงตัวเลขความเสียหาย"}},
    {"music", {"Music", "배경 음악", "เพลงประกอบ"}},
    {"language", {"Language", "언어", "ภาษา"}},
    {"toast", {"Not enough blue gems", "블루 젬이 부족합니다", "เพชรสีน้ำเงินไม่พอ"}},
    {"daily", {"Daily", "일일", "รายวัน"}},
    {"weekly", {"Weekly", "주간", "รายสัปดาห์"}},
    {"season", {"Season", "시즌", "ซีซัน"}},
    {"rewards", {"Rewards", "보상", "รางวัล"}},
    {"summon", {"Summon", "소환", "อัญเชิญ"}},
    {"receive", {"Receive", "받기", "รับ"}},
    {"go", {"Go", "이동", "ไป"}},
    {"bubble",
     {"Strikes <color=#ff7a3c>all enemies</color> in a line and slows them for 3 seconds.",
      "일직선상의 <color=#ff7a3c>모든 적</color>을 공격하고 3초 동안 느리게 합니다.",
      "โจมตี<color=#ff7a3c>ศัตรูทั้งหมด</color>ในแนวเส้นตรงและทำให้ช้าลงเป็นเวลา 3 วินาที"}},
    {"mission1",
     {"Defeat 30 monsters in the <color=#ff7a3c>Canyon of Whispers</color>",
      "<color=#ff7a3c>속삭임의 협곡</color>에서 몬스터 30마리 처치", "กำจัดมอนสเตอร์ 30 ตัวใน<color=#ff7a3c>หุบเขากระซิบ</color>"}},
    {"mission2", {"Win a fight in the arena", "투기장에서 1회 승리", "ชนะการต่อสู้ในสนามประลอง"}},
    {"mission3",
     {"Enchant any piece of equipment three times at the smithy in your territory",
      "영지의 대장간에서 아무 장비나 세 번 강화하기", "เสริมพลังอุปกรณ์ชิ้นใดก็ได้สามครั้งที่โรงตีเหล็กในดินแดนของคุณ"}},
    {"reorder", {"Hold and drag into another order", "길게 눌러 순서 바꾸기", "ลากเพื่อเปลี่ยนลำดับ"}},
    {"question", {"Delete this message?", "이 메시지를 삭제할까요?", "ลบข้อความนี้หรือไม่?"}},
    {"warning",
     {"What is deleted cannot be brought back. Rewards that were not received are lost.",
      "삭제한 메시지는 되돌릴 수 없습니다. 받지 않은 보상은 사라집니다.", "สิ่งที่ลบแล้วไม่สามารถกู้คืนได้ รางวัลที่ยังไม่ได้รับจะหายไป"}},
    {"notice", {"Notice", "알림", "ประกาศ"}},
    {"story",
     {"The rift above the old fortress opened on the night of the red moon. Whoever went in came back with silver hair, and "
      "spoke of a city that stood on its head.",
      "붉은 달이 뜨던 밤, 낡은 요새 위로 균열이 열렸다. 안으로 들어간 이들은 은빛 머리로 돌아와, 거꾸로 선 도시를 이야기했다.",
      "รอยแยกเหนือป้อมปราการเก่าเปิดออกในคืนพระจันทร์สีแดง ผู้ที่เข้าไปกลับมาพร้อมผมสีเงิน และเล่าถึงเมืองที่กลับหัว"}},
};
