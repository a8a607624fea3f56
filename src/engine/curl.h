// Initializes libcurl.
#pragma once
#include <curl/curl.h>

inline CURLM* newNetwork() {
  [[maybe_unused]] static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);  // also initializes Windows' sockets
  return curl_multi_init();
}
