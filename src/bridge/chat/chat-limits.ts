/** How many of a person's newest chats are read. */
export const CHAT_LIST_LIMIT = 200
/** How many of a chat's newest messages are read. Tool calls and their results count, too. */
export const CHAT_MESSAGES_LIMIT = 200
