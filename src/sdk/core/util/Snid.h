#pragma once

#include "sdk/core/NamedEnum.h"

// The network that a player's identity comes from. The numbers go to the maker's services.
NAMED_ENUM(Snid, Facebook = 1, Twitter = 13, Corvane = 18, Email = 19, GooglePlus = 21, GoogleGames = 39,
           Anonymous = 24, WindowsPhone = 33, AppleGameCenter = 36, Steam = 37, AmazonGameCircle = 38, EmailLogin = 40,
           CorvaneLogin = 40, QisGameAccount = 47, CorvaneRegional = 48, QisUserAccount = 51, SignInWithApple = 54,
           Line = 56, SignInWithGoogle = 65)
