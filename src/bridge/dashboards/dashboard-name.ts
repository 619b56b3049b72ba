/** In UTF-16 code units, after the blanks at both ends are removed. */
export const DASHBOARD_NAME_MAX_LENGTH = 60
