/** Lengths are counted after trimming. */
export const PLAYLIST_NAME_MAX_LENGTH = 100
export const TAG_NAME_MAX = 40
export const TAG_DESCRIPTION_MAX = 500

/** How long one batch of tagging older calls may take. */
export const TAG_OLDER_CALLS_LIMIT_MS = 60_000
