/** With this message the app asks the agent to send an answer to Slack. Saved messages are told by it, so it stays. */
export const slackRequest = (where: string, text: string) =>
  `Send this to Slack, to ${where}, word for word:\n\n${text}`

const START = new RegExp(`^${slackRequest('.+', '')}`)

/** Such a message answers none of the agent's questions. */
export const isSlackRequest = (message: string) => START.test(message)
