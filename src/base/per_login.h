// What the server tells ends with the login, also when a broken line logs the hero in anew: nobody inherits it. What has to outlive
// that is a PerSignIn (state/per_sign_in.h).
#pragma once

class LoginBound {
 public:
  virtual void reset() = 0;

 protected:
  LoginBound();
  ~LoginBound() = default;
};

// A file-scope value that starts anew with every login.
template <class T>
class PerLogin : LoginBound {
 public:
  T* operator->() { return &value; }
  T& operator*() { return value; }
  const T* operator->() const { return &value; }
  const T& operator*() const { return value; }

 private:
  void reset() override { value = T(); }
  T value{};
};

void endLogin();  // resets all of them
