// Values that the server tells at each login. They are reset when the login ends, also when the client reconnects after a broken
// connection. Values that have to survive a reconnect are PerSignIn (state/per_sign_in.h).
#pragma once

class LoginBound {
 public:
  virtual void reset() = 0;

 protected:
  LoginBound();
  ~LoginBound() = default;
};

// A value at file scope that is reset with every login.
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

void endLogin();  // resets all PerLogin values
