/*
 * Keeps the shared wording in one object, read by key; only `tooLong` is a function, because its
 * sentence contains numbers.
 */
import { DEFAULT_AGENT_NAME } from '../faces/face-of'

/** The texts that every conversation with an agent shares. */
export const CONVERSATION_COPY = {
  // The fixed locale groups digits alike on every machine: 1200 reads "1,200". `AskBox` calls this
  // only when `excess` is above 0.
  tooLong: (excess: number, limit: number) =>
    `This is ${excess.toLocaleString('en-US')} characters over the limit of ${limit.toLocaleString('en-US')}. Shorten it to send it.`,
  agentName: DEFAULT_AGENT_NAME,
  you: 'You',
  someone: 'there',
  thinking: 'Thinking…',
  stopped: 'You stopped this answer.',
  unanswered: 'Not answered',
  latest: 'Latest',
  latestLabel: 'Jump to the latest message',
  sendLabel: 'Send',
  stopLabel: 'Stop',
  stopTitle: 'Stop this answer',
  stoppingLabel: 'Stopping',
  stoppingTitle: 'Stopping…',
  stoppingPlaceholder: 'Stopping…',
  answerFailed: 'Couldn’t finish this answer. Try again.',
  answerBroken: 'The answer broke off before it was complete. Try again.',
}
