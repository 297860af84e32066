// What can be set, and what is told of everything else.
#include "shared/game_config.h"

#include <gtest/gtest.h>

TEST(GameConfigTest, AnUnknownSettingAndAnOddValueAreTold) {
  // Key, value, and a piece of the expected complaint; an empty third entry means that the setting
  // must be accepted. Limits belong to the single setting: -30 is refused for one number while -1
  // is fine for another.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"developer", "true", ""},
      {"developer", "", ""},
      {"developer", "1", "can't be 1"},
      {"developr", "true", "no setting called developr"},
      {"phone_shop", "late", "no setting called phone_shop"},
      {"phone.shop", "late", ""},
      {"phone.shop", "later", "can't be later"},
      {"hint.adv", "30.5", ""},
      {"hint.adv", "-30", "can't be -30"},
      {"skip.casual", "nan", "can't be nan"},
      {"guide_page", "https://example.com/guide", ""},
      {"guide_page", "guide.pdf", "can't be guide.pdf"},
      {"bot.clicker.get_cipher", "yes", ""},
      {"bot.hint_screenshot_time", "-1", ""}};
  for (const auto& [key, value, told] : cases) {
    const std::string fault = FaultOfSetting(key, value);
    // A told piece needs only to occur somewhere in the fault, but where none is given the fault
    // has to be empty altogether.
    EXPECT_TRUE(*told ? fault.find(told) != fault.npos : fault.empty())
        << key << '=' << value << ": " << fault;
  }
}
