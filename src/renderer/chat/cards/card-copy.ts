/**
 * Holds the wording of the ask cards and of links that can't be opened, including short replies
 * that are sent as the person's own message. Numbers in the length message are grouped the same
 * way in every system language, so 12000 against a limit of 10000 reads "This has 12,000
 * characters. Keep it to 10,000."
 */
const figure = (count: number) => count.toLocaleString('en-US')

export const ASK_CARD_COPY = {
  noChat: 'This chat hasn’t started yet.',
  turnRunning: 'Wait until the answer has finished.',
  dismiss: 'Dismiss this question',
  orAnswerHint: 'Or answer in a message',
  later: 'Later',
  skip: 'Skip',
  justBuild: 'Just build',
  yourAnswer: 'Your answer',
  yes: 'Yes',
  no: 'No',
  other: 'Something else',
  describe: 'Describe another choice',
  confirm: 'Confirm',
  submit: 'Submit',
  addYourOwn: 'Add your own',
  add: 'Add',
  pickUpTo: (limit: number) => `Pick up to ${limit}.`,
  addYourOwnCount: (count: number) => `You can add ${count} of your own.`,
  addYourOwnLength: (limit: number) => `A choice can have up to ${limit} characters.`,
  textTooLong: (length: number, limit: number) => `This has ${figure(length)} characters. Keep it to ${figure(limit)}.`,

  // Sent as the person's message
  dismissedText: 'I’d rather not answer that.',
  skippedText: 'Skip that one.',
  laterText: 'Ask me later.',
}

export const LINK_COPY = { noLink: "This link leads somewhere the app can't open." }
