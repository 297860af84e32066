// Messages by id, each with a record of named values, delivered inside the send call. Some are for what may
// stand round the game, such as a phone's shell: here nobody hears those.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

// One value of a message's record; a missing one reads as false, 0 or "".
class Value {
 public:
  Value() = default;
  Value(bool flag) : value_(flag) {}
  Value(int number) : value_(double(number)) {}
  Value(double number) : value_(number) {}
  Value(const char* text) : value_(std::string(text)) {}
  Value(std::string text) : value_(std::move(text)) {}

  bool Flag() const { return Get<bool>() || Get<double>() != 0; }
  double Number() const { return Get<double>(); }
  std::string Text() const { return Get<std::string>(); }

 private:
  template <class T>
  T Get() const {
    const T* value = std::get_if<T>(&value_);
    return value ? *value : T();
  }

  std::variant<std::monostate, bool, double, std::string> value_;
};

using Record = std::map<std::string, Value>;

class Messages {
  struct Subscriber;

 public:
  // Hears the record and may answer by filling in another.
  using Receiver = std::function<void(const Record& fields, Record& answer)>;

  // Lasts as long as it is kept.
  class Subscription {
   public:
    Subscription() = default;
    Subscription(Subscription&&) = default;
    Subscription& operator=(Subscription&& other) {
      Cancel();
      subscriber_ = std::move(other.subscriber_);
      return *this;
    }
    ~Subscription() { Cancel(); }
    void Cancel();

   private:
    friend Messages;
    std::shared_ptr<Subscriber> subscriber_;
  };

  [[nodiscard]] Subscription Subscribe(const std::string& id, Receiver receiver);
  // Returns the answer when every subscriber has run. One that subscribes meanwhile hears the next.
  Record Send(const std::string& id, const Record& fields = {});
  bool IsHeard(const std::string& id) const;

 private:
  struct Subscriber {
    Receiver receiver;
  };
  std::map<std::string, std::vector<std::shared_ptr<Subscriber>>> subscribers_;
};
