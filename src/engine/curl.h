// What all connections by libcurl have in common.
#pragma once
#include <curl/curl.h>

inline CURLM* newNetwork() {
  [[maybe_unused]] static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);  // also initializes Windows' sockets
  return curl_multi_init();
}

// Windows would also ask a server whether the certificate has been revoked. In a network that doesn't reach this server, the whole
// client would stand still for many seconds, and accept the certificate all the same.
constexpr long certificateChecks = CURLSSLOPT_NO_REVOKE;
