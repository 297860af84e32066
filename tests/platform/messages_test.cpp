// Messages and who hears them.
#include "platform/messages.h"

#include <gtest/gtest.h>

using Names = std::vector<std::string>;

class MessagesTest : public testing::Test {
 protected:
  // The name is captured by value, since the argument may be a temporary. The fixture is captured
  // by pointer and must outlive the receiver.
  Messages::Receiver Note(const std::string& name) {
    return [this, name](const Record&, Record&) { heard.push_back(name); };
  }
  Names Send() {
    messages.Send("news");
    // Takes the list and leaves an empty one, so a second Send() in the same test reports its own
    // delivery alone.
    return std::exchange(heard, {});
  }

  Messages messages;
  Names heard;
};

TEST_F(MessagesTest, EverySubscriberHasRunAndAnsweredWhenTheCallReturns) {
  const auto doubles = messages.Subscribe(
      "sum", [](const Record& fields, Record& answer) { answer["sum"] = 2 * fields.at("number").Number(); });
  // Both receivers work on one answer in the order of subscription: 2 * 20 gives 40, then this one
  // adds 1. The other way round, the 1 would be overwritten and 40 would come out.
  const auto adds = messages.Subscribe(
      "sum", [](const Record&, Record& answer) { answer["sum"] = answer["sum"].Number() + 1; });
  EXPECT_EQ(messages.Send("sum", {{"number", 20}})["sum"].Number(), 41);
  EXPECT_TRUE(messages.Send("nobody listens").empty());
}

TEST_F(MessagesTest, ASubscriptionCountsOnceAndLastsAsLongAsItIsKept) {
  Messages::Subscription kept = messages.Subscribe("news", Note("old"));
  // The assignment ends the subscription held before, so "old" is not heard below.
  kept = messages.Subscribe("news", Note("kept"));
  {
    const auto passing = messages.Subscribe("news", Note("passing"));
    EXPECT_EQ(Send(), (Names{"kept", "passing"}));
  }
  EXPECT_EQ(Send(), Names{"kept"});
  kept.Cancel();
  EXPECT_EQ(Send(), Names());
}

TEST_F(MessagesTest, SubscribersMayChangeDuringADelivery) {
  Messages::Subscription first, second, third, late;
  // Changes the subscribers in the middle of a delivery: third loses its turn, late has to wait
  // for the next message, and first finishes its own body after cancelling itself.
  first = messages.Subscribe("news", [&](const Record&, Record&) {
    heard.push_back("first");
    third.Cancel();
    late = messages.Subscribe("news", Note("late"));
    first.Cancel();
    heard.push_back("first still runs");
  });
  second = messages.Subscribe("news", Note("second"));
  third = messages.Subscribe("news", Note("third"));
  EXPECT_EQ(Send(), (Names{"first", "first still runs", "second"}));
  EXPECT_EQ(Send(), (Names{"second", "late"}));
}

TEST_F(MessagesTest, AMessageMaySendAnother) {
  // The inner delivery is complete before the outer receiver goes on, so "more" stands between
  // "begins" and "ends".
  const auto asks = messages.Subscribe("news", [this](const Record&, Record&) {
    heard.push_back("begins");
    messages.Send("more");
    heard.push_back("ends");
  });
  const auto hears = messages.Subscribe("more", Note("more"));
  EXPECT_EQ(Send(), (Names{"begins", "more", "ends"}));
}

TEST_F(MessagesTest, AMissingOrOtherValueReadsAsNothing) {
  const Record fields = {{"text", "word"}, {"flag", true}, {"number", 1}};
  EXPECT_EQ(fields.at("text").Number(), 0);
  EXPECT_FALSE(fields.at("text").Flag());
  EXPECT_TRUE(fields.at("flag").Flag());
  EXPECT_TRUE(fields.at("number").Flag());
  EXPECT_EQ(fields.at("flag").Text(), "");
}
