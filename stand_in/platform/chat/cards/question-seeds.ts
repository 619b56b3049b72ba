/** The arguments of the ask cards, by the word that asks for each: "Ask me yes or no". */
export const QUESTION_SEEDS = {
  'yes or no': {
    kind: 'yes_no',
    title: 'Shall I book the hall for the second measurement?',
    yesLabel: 'Book it',
    allowLater: true,
  },
  'one choice': {
    kind: 'single_choice',
    title: 'Which panel goes on the side walls?',
    options: [{ label: 'Slatted oak' }, { label: 'Wood wool' }, { label: 'Stretched fabric' }],
    allowSkip: true,
  },
  'several choices': {
    kind: 'multiple_choice',
    title: 'Which areas should we measure again?',
    options: [{ label: 'Stalls' }, { label: 'Balcony' }, { label: 'Stage' }, { label: 'Foyer' }],
    selected: ['Balcony'],
    maxSelect: 3,
    otherLabel: 'Somewhere else',
  },
  text: { kind: 'text', title: 'What should the report be called?', placeholder: 'A short title', justBuild: true },
}

/**
 * The result says only that the card waits; the card's content travels in the arguments. Callers
 * pass this function straight to map, which also hands over an index, so a second parameter would
 * silently receive that number.
 */
export const askStep = (args: object) => ({ tool: 'ask_card', args, result: { ok: true, status: 'awaiting_answer' } })

/**
 * A constant, unlike the questions, because it takes no arguments. Its result has no waiting
 * status: the link needs no answer.
 */
export const LINK_STEP = {
  tool: 'suggest_link',
  args: {
    label: 'Connect your calendar',
    href: '/settings/integrations',
    description: 'Then I can see when the hall is free.',
  },
  result: { ok: true },
}
