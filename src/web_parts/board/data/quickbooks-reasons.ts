/** Why a figure of the books is missing, as the server says it. */
export const QUICKBOOKS_REPORT_UNREADABLE = 'report_unreadable'
export const QUICKBOOKS_AR_TOTAL_MISSING = 'ar_total_missing'
/** The line's id follows. */
export const QUICKBOOKS_LINE_MISSING_PREFIX = 'line_missing:'
