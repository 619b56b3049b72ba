/** The rows of a page, unless the table's request names a limit. */
export const TABLE_PAGE_SIZE = 25
