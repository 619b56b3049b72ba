/** A reply that an agent drafted to a client's contact. The fields are the API's, unless they have a comment. */
export type DraftSeed = {
  /** The client's name. */
  readonly client: string
  /**
   * Counted back from now, so the seeds keep their age whenever the platform starts.
   */
  readonly minutesAgo: number
  /** What the contact wrote. */
  readonly asked: string
  /** The titles of knowledge documents. */
  readonly sources?: readonly string[]
  /** The reply offers times on these days from now. */
  readonly offersDays?: readonly number[]
  /**
   * May be empty, as in the seed of Alameda School.
   */
  readonly subject: string
  /**
   * Absent when the agent wrote a reply. The seeds with an outcome have no `draftBody`, but a
   * question, a reason or a next step.
   */
  readonly outcome?: 'needs-input' | 'cannot-reply'
  /**
   * The type sets no limit on the length, but the route that saves a draft refuses more than
   * `EMAIL_DRAFT_BODY_MAX` characters.
   */
  readonly draftBody?: string
  /**
   * Set in one seed only, to an address whose domain has no dot. The other seeds leave it out.
   */
  readonly recipientEmail?: string
  /**
   * When sending, copies of both kinds are counted together, and a workspace that allows none
   * refuses the reply.
   */
  readonly ccEmails?: readonly string[]
  /**
   * One seed has these without any `ccEmails`, which covers the case of blind copies alone.
   */
  readonly bccEmails?: readonly string[]
  /**
   * Goes with `needs-input`: what the agent has to know before it can write the reply.
   */
  readonly question?: string
  /**
   * Suggested answers to `question`.
   */
  readonly choices?: readonly string[]
  /**
   * Goes with `cannot-reply`, when there is nothing to be done. The seeds give either this or a
   * `nextStep`, not both.
   */
  readonly reason?: string
  /**
   * Goes with `cannot-reply` when somebody has to act elsewhere. The outer `label` says what to
   * do, and the inner one is the text of the link.
   */
  readonly nextStep?: { readonly label: string; readonly link: { readonly href: string; readonly label: string } }
  /**
   * For a reply that is written but can't go out from here. Its seed has a full `draftBody` as
   * well.
   */
  readonly cannotSendReason?: string
}

/**
 * 1440, so `3 * DAY_MINUTES` puts a seed 4320 minutes back.
 */
const DAY_MINUTES = 24 * 60

/**
 * Ordered from the newest to the oldest, with each seed showing another state of a draft: ready
 * with copies, ready without, waiting for an answer, impossible with a next step, without a
 * subject, with an odd recipient, blocked by attachments, and nothing to reply. Nearly all fields
 * are optional and the type doesn't tie them together, so a new seed has to keep `outcome` and its
 * matching fields consistent by itself.
 */
export const DRAFT_SEEDS: readonly DraftSeed[] = [
  {
    client: 'Harbour Hall',
    minutesAgo: 25,
    subject: 'Re: Measuring the balcony',
    asked:
      'Hello,\n\nThe scaffolding under the balcony comes down this week. Could you measure before rehearsals start, and how long would you need the hall to yourselves?\n\nSunniva',
    draftBody:
      'Dear Sunniva,\n\nGood to hear that the scaffolding is coming down. We need the hall for about four hours, empty and with the ventilation switched off.\n\nWould one of the mornings below suit you? Tomasz will bring the equipment, and you will have the first figures two days later.\n\nKind regards,\nTidewell',
    ccEmails: ['stage@harbour-hall.example.com'],
    sources: ['Site visit checklist', 'Work stages'],
    offersDays: [3, 5],
  },
  {
    client: 'Larkfield Hospital',
    minutesAgo: 95,
    subject: 'Re: Cleaning the ceiling panels',
    asked: 'Infection control asks whether the new ceiling panels can be wiped with <1% chlorine solution. Can they?',
    draftBody:
      'Dear Grace,\n\nYes. The panels have a sealed face that stands daily wiping at that strength, and it does not change how much sound they absorb.\n\nKind regards,\nTidewell',
    sources: ['Washable absorbers'],
  },
  {
    client: 'Sundial Hotels',
    minutesAgo: 240,
    subject: 'Re: A price for all four hotels',
    outcome: 'needs-input',
    asked: 'If we commission surveys for all four hotels at once, could you do something on the price?',
    question: 'Rui asks for a discount on four surveys. What may I offer?',
    choices: ['Our usual day rates', 'Ten per cent off', 'Travel at our cost'],
  },
  {
    client: 'Museum of Tides',
    minutesAgo: DAY_MINUTES,
    subject: 'Please confirm your supplier details',
    outcome: 'cannot-reply',
    asked: 'Before we can place the order, please confirm your details in our supplier portal.',
    nextStep: {
      label: 'Confirm the company details in the portal.',
      link: { href: 'https://suppliers.museum-of-tides.example.com/confirm', label: 'Supplier portal' },
    },
  },
  {
    client: 'Alameda School',
    minutesAgo: 2 * DAY_MINUTES,
    subject: '',
    asked: 'Can the work in the dining hall wait until the holidays?',
    draftBody: 'Dear Carmen,\n\nIt can. The fitters need five days, so any week of the holidays will do.\n\nTidewell',
  },
  {
    client: 'Grain Street Offices',
    minutesAgo: 3 * DAY_MINUTES,
    subject: 'Re: Invoice address',
    recipientEmail: 'femke@grain-street',
    asked: 'Please send invoices to our Rotterdam office from now on.',
    draftBody: 'Dear Femke,\n\nThank you, we have changed the address.\n\nTidewell',
    bccEmails: ['accounts@tidewell.example.com'],
    sources: ['Invoicing'],
  },
  {
    client: 'Ostrava Conservatory',
    minutesAgo: 4 * DAY_MINUTES,
    subject: 'Re: Drawings of the practice rooms',
    asked: 'Could you send the latest drawings of the practice rooms?',
    draftBody: 'Dear Pavel,\n\nThe drawings are attached. Only the door of room 4 has changed.\n\nTidewell',
    cannotSendReason: 'has_attachments',
  },
  {
    client: 'Kiyose Library',
    minutesAgo: 9 * DAY_MINUTES,
    subject: 'Thank you',
    outcome: 'cannot-reply',
    asked: 'The reading room is wonderfully calm now. Thank you all.',
    reason: 'Haruto says thank you and asks for nothing.',
  },
]
