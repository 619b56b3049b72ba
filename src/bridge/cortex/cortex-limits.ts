/** A document's name in addresses. It begins with a letter or digit, so that ".." can't pass for one. */
export const CORTEX_SLUG_PATTERN = /^[A-Za-z0-9][A-Za-z0-9._~-]{0,199}$/

export const CORTEX_TITLE_MAX_LENGTH = 200
export const CORTEX_CATEGORY_MAX_LENGTH = 80
export const CORTEX_FOLDER_NAME_MAX_LENGTH = 120
export const CORTEX_LINK_MAX_LENGTH = 2_048
/** Of a document's text, as UTF-8. */
export const CORTEX_DOC_CONTENT_MAX_BYTES = 200_000
