// The words that the filter for names looks for, in lower case.
#pragma once

#include <string_view>

namespace game {

// clang-format off
/// These match anywhere in a text, so a stem also stands for its longer forms. A phrase needs a second entry without
/// spaces, because white space is removed from a name before the check.
inline constexpr std::string_view BANNED_WORDS[] = {
    "4nal", "4r5e", "4rse", "5h!t", "5h1t", "5hit", "5lut", "a55", "a_s_s", "anal sex", "analingus", "anass",
    "anilingus", "anus", "ar5e", "arsebandit", "arseface", "arsehole", "arselick", "arsemunch", "arsewipe", "ass",
    "assface", "asshat", "asshole", "asslick", "assmunch", "asswipe", "azzhole", "b!tch", "b00b", "b0ner", "b17ch",
    "b1tch", "b4stard", "badass", "ball gag", "ball licker", "ball sack", "ballbag", "ballgag", "balllicker",
    "ballsack", "ballsucker", "barely legal", "barelylegal", "bastard", "basterd", "bastid", "battyboy", "bdsm",
    "beaners", "beastiality", "beefcurtain", "beeyotch", "bellend", "beotch", "bestiality", "bi+ch", "biatch", "bigass",
    "biotch", "bitch", "biyatch", "bl0wjob", "blow job", "blow me", "blowjob", "blowme", "blue waffle", "bluewaffle",
    "blumpkin", "bollix", "bollock", "bollox", "boner", "boob", "booty call", "bootycall", "bugger", "bukake",
    "bukkake", "bumbandit", "bumboy", "bumchum", "bumhole", "bumlick", "bunghole", "butt pirate", "butt plug",
    "buttbang", "buttboy", "buttcheek", "buttface", "butthead", "butthole", "buttlick", "buttmunch", "buttpirate",
    "buttplug", "buttrape", "buttwipe", "bytch", "c*nt", "c.u.n.t", "c0ck", "c_u_n_t", "call girl", "callgirl",
    "camel toe", "cameltoe", "camgirl", "carpet muncher", "carpetmunch", "childlover", "childrape", "chinaman",
    "ching chong", "chingchong", "chink", "choad", "chode", "circle jerk", "circlejerk", "cl1t", "clit", "cock",
    "coochie", "coprophil", "cornhole", "creampie", "cuckold", "cum", "cunilingus", "cunillingus", "cunnilingus",
    "cunt", "d!ck", "d1ck", "d1ld0", "d1ldo", "dagoes", "darkie", "date rape", "daterape", "deep throat", "deepthroat",
    "dick", "dikhead", "dild0", "dildo", "dilldo", "dingleberry", "dirty sanchez", "dirtysanchez", "doggiestyle",
    "doggy style", "doggystyle", "dominatrix", "donkey punch", "donkeypunch", "dothead", "douche", "dry hump",
    "dryhump", "dumbarse", "dumbass", "dyke", "ejaculat", "ejakulat", "f*ck", "f.u.c.k", "f4g", "f_u_c_k", "fag",
    "fannybandit", "fannyflaps", "fapping", "fatarse", "fatass", "fcking", "fckn", "fcuk", "felch", "fellate",
    "fellatio", "fellator", "femdom", "finger bang", "fingerbang", "fisting", "foot job", "footjob", "foreskin",
    "fornicat", "fuck", "fudge packer", "fudgepacker", "fuk", "futanari", "fuxk", "fvck", "gang bang", "gangbang",
    "gangrape", "gas the jews", "gasthejews", "gayass", "gayboy", "gaylord", "gaytard", "gaywad", "genitals",
    "glory hole", "gloryhole", "goatse", "goddamn", "goebbels", "golden shower", "goldenshower", "golliwog", "gook",
    "h1tler", "halfbreed", "hand job", "handjob", "hardass", "hentai", "himmler", "hitler", "holocaust", "homoerotic",
    "honkey", "horny", "incest", "j1zz", "jack off", "jack-off", "jackass", "jackoff", "jail bait", "jailbait",
    "jerk off", "jerk-off", "jerkoff", "jerkwad", "jewboy", "jewkiller", "jigaboo", "jiggaboo", "jism", "jizm", "jizz",
    "jungle bunny", "junglebunny", "kaffir", "kickass", "kike", "kill yourself", "killgays", "killjews", "killyourself",
    "kkk", "knobend", "knobgobbler", "ku klux", "kuklux", "kunt", "kyke", "ladyboy", "lardarse", "lardass", "lesbo",
    "lezzie", "libtard", "lickmy", "lolicon", "m45turbat", "m4sturbat", "ma5terb8", "master race", "masterbait",
    "masterbat", "masterrace", "masturbait", "masturbat", "milf", "mofo", "molest", "mongoloid", "mudshark",
    "muff diver", "muffdiver", "muffmunch", "n!gg", "n1gg", "n4zi", "nambla", "naz1", "nazi", "necrophil", "negroid",
    "nigg3r", "nigg4", "nigga", "nigger", "nigguh", "niglet", "nignog", "niqqa", "niqqer", "nobhead", "nobjockey",
    "numbnuts", "nut sack", "nutlick", "nutsack", "nympho", "orgasim", "orgasm", "orgies", "orgy", "p0rn", "p3nis",
    "paedo", "peckerhead", "pederast", "pedobear", "pedofil", "pedophil", "peenus", "peinus", "pen1s", "penis", "penus",
    "phone sex", "phuck", "phuk", "pickaninny", "pikey", "pillow biter", "pillowbiter", "piss", "poofter", "poonani",
    "poontang", "poopchute", "porch monkey", "porchmonkey", "porn", "prick", "prostitut", "pu55y", "pubes", "punani",
    "punanny", "pussi", "pussy", "queaf", "queef", "raghead", "rapeme", "rapeyou", "rapist", "rectum", "rentboy",
    "retard", "rim job", "rimjob", "rusty trombone", "rustytrombone", "s.h.i.t", "s_h_i_t", "sadomaso", "sandmonkey",
    "schlong", "scroat", "scrote", "scrotum", "semen", "sex", "sh!t", "sh17", "sh1t", "shagger", "shagging", "shemale",
    "shit", "shotacon", "shyte", "sieg heil", "siegheil", "sissyboy", "skank", "slant eye", "slanteye", "slut",
    "smartass", "smegma", "sodomi", "sodomy", "spastic", "spearchucker", "spooge", "strapon", "strip club", "stripclub",
    "suckme", "suckmy", "swastika", "t1tt", "tarbaby", "teabagg", "testical", "testicle", "third reich", "thirdreich",
    "threesome", "titjob", "titlick", "tits", "tittie", "titty", "tosser", "towel head", "towelhead", "trannie",
    "tranny", "transporn", "tw4t", "twat", "two girls one cup", "twogirlsonecup", "twunt", "untermensch", "upskirt",
    "vagina", "vagoo", "vajayjay", "vajina", "vibrator", "vulva", "wank", "wet dream", "wetback", "wetdream", "wh0re",
    "white power", "whitepower", "whitepride", "whitetrash", "whoar", "whore", "whoring", "yourass", "zipperhead",
    "zoophil", "zyklon",
};

/// A banned word doesn't count where one of these contains it.
inline constexpr std::string_view ALLOWED_WORDS[] = {
    "abakuks", "abesement", "abassi", "abdelnasser", "aboufirassi", "abourfirassi", "about it", "abu-nasser",
    "accumulate",
    // Everyday words and names. Some are stems: "lass" also allows "class" and "cutlass".
    "acumen", "assail", "assassin", "assault", "assembl", "assert", "asset", "assign", "assist", "associat", "assum",
    "assur", "assyria", "basement", "bass", "brass", "canvass", "cass", "chassis", "circum", "cockatoo", "cockatrice",
    "cockerel", "cockpit", "cockroach", "cocktail", "coriolanus", "crass", "crevasse", "cucumber", "cumber", "cummings",
    "cumul", "debugger", "dickens", "dickinson", "dickson", "document", "embarrass", "eridanus", "essex", "fukuoka",
    "grass", "hancock", "harass", "hassan", "hassle", "hitchcock", "horsemen", "incumbent", "isement", "janus",
    "jurassic", "lass", "manuscript", "mass", "milford", "nassau", "nasser", "no sexism", "norsemen", "oceanus",
    "parnassus", "pass", "peacock", "prickl", "pussycat", "saltwater", "sassafras", "sassy", "scunthorpe", "sextant",
    "sexton", "succumb", "sussex", "swank", "tassel", "tecumseh", "therapist", "thorny", "uranus", "usement", "vandyke",
    "vassal", "wisemen", "woodcock",
    // German words.
    "ansporn", "anuschka", "assoziat", "dass", "dicke", "dickicht", "dickkopf", "fagott", "fass", "felchen", "gasse",
    "hass", "insasse", "kassandra", "kasse", "kassier", "krass", "kunterbunt", "manuskript", "nass", "prickel",
    "quassel", "rasse", "rassismus", "rittersporn", "schinken", "schwank", "sexismus", "sexperte", "tasse", "tassilo",
    "wanken", "wasser",
    // Words before another one with an S: "Lukas Schmidt" and "Texas Sharks" are checked without the space.
    "andreass", "eliass", "jonass", "kansass", "lukass", "mariass", "mathiass", "matthiass", "ninjass", "omegass",
    "texass", "tobiass", "vegass",
};
// clang-format on

}  // namespace game
