// The page, the service and the server must agree on these. They stand apart so that the page loads no schema.

export const ASK_CARD_MAX_OPTIONS = 12
export const ASK_CARD_OPTION_LABEL_MAX = 80
export const ASK_CARD_MAX_ANSWER_VALUES = 20
/** For an "other" text, and for each value of a list. */
export const ASK_CARD_ANSWER_TEXT_MAX = 500
export const ASK_CARD_TEXT_KIND_ANSWER_MAX = 4_000
export const ASK_CARD_JUST_BUILD_VALUE = '__just_build__'
