// What all connections by libcurl have in common.
#pragma once
#include <curl/curl.h>

inline CURLM* newNetwork() {
  [[maybe_unused]] static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);  // also initializes Windows' sockets
  return curl_multi_init();
}

// On Windows, certificates would also be checked for revocation. Where a network doesn't reach the server for that, this would stop
// the whole client for many seconds, and accept the certificate then.
constexpr long certificateChecks = CURLSSLOPT_NO_REVOKE;
