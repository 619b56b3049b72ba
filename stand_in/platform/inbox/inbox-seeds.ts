/*
 * Holds the content that inboxes start with, as plain data without ids or fixed times. `addItem`
 * in the inbox store turns a seed into an item, with an id from its title and a time from
 * `hoursAgo`, and registers an agent action for a decision. When a decision is applied,
 * `applySeed` looks up lists, tasks and folders by the names in its payload, so these have to
 * match names that exist in the workspace. `arrivalSeed` makes numbered decisions on demand.
 */
import { CORTEX_FILING_ACTION, type InboxCannotDecideReason } from '../../../src/bridge/inbox/inbox-list'
import type { AgentAction } from '../actions/agent-action'

type Seed = {
  /**
   * Part of the item's id, together with workspace and person. Two seeds with the same title in
   * one inbox would share an id, and the later item would replace the earlier one. A call can
   * leave it empty, because its JSON takes the title of a real call.
   */
  readonly title: string
  /**
   * Shown as the agent's name, and also picks the agent's picture.
   */
  readonly agent: string
  /**
   * Counted back from the start of the platform for seeded items. Fractions are fine: 1.5 means
   * 5,400,000 ms earlier.
   */
  readonly hoursAgo: number
  readonly summary?: string
  /** The client whose project it belongs to. */
  readonly client?: string
  /**
   * Left out when it isn't urgent, and the JSON then says false.
   */
  readonly isUrgent?: true
}

/**
 * The kind that gets an agent action as well as an item. Both have the same id, and the action
 * holds the state that changes later.
 */
export type DecisionSeed = Seed & {
  readonly kind: 'decision'
  /**
   * Decides what an approval does. `applySeed` changes something for `vemra_task_create`,
   * `update_task`, `move_task` and the filing action. Another type, such as `set_agent_schedule`,
   * counts as done without a change.
   */
  readonly actionType: string
  /**
   * `applySeed` reads `title`, `task_title`, `folder_name`, `list_name` and `target_list_name`.
   * Further keys, such as `schedule_label`, just go to the app with the rest.
   */
  readonly payload: Readonly<Record<string, string>>
  /**
   * Pending when left out. With `needs_account_choice` an approval is refused even if the seed has
   * no `cannotDecide`.
   */
  readonly status?: AgentAction['status']
  /**
   * Becomes the revert status `reverted`, so a request to undo the filing finds nothing left to
   * undo.
   */
  readonly isUndone?: true
  /**
   * Works in two places: the JSON tells the app the reason and the sentence, and the action itself
   * refuses an approval with a 409 and the same sentence. The status can still be pending.
   */
  readonly cannotDecide?: { readonly reason: InboxCannotDecideReason; readonly sentence: string }
  readonly productName?: string
  /**
   * Only for display. The payload decides where a change lands, so the two have to agree: “Harbour
   * Hall / Rehearsal rooms” goes with the list name “Rehearsal rooms”.
   */
  readonly where?: string
  /**
   * Only for display too, since applying the decision sends nothing. `inHours` counts forward from
   * the start of the platform, so 16 shows a time sixteen hours after it.
   */
  readonly send?: { readonly to: string; readonly subject?: string; readonly inHours?: number; readonly body: string }
}
/**
 * The options may be empty, as in the question about the Ostrava site report, and reach the app as
 * they are.
 */
export type QuestionSeed = Seed & { readonly kind: 'question'; readonly options: readonly string[] }
/**
 * The last three kinds need no fields of their own. For `knowledge` the client's name is also the
 * name of the folder to look up, a `review` gets its presentation id from the title, and a `call`
 * is filled in from the person's newest finished call.
 */
export type ItemSeed = DecisionSeed | QuestionSeed | (Seed & { readonly kind: 'knowledge' | 'review' | 'call' })

// biome-ignore format: a table
export const ITEM_SEEDS: readonly ItemSeed[] = [
  { kind: 'decision', title: 'Send the revised fee to Sunniva', agent: 'Follow-up', hoursAgo: 1.5, client: 'Harbour Hall', isUrgent: true,
    actionType: 'send_email_message', payload: {},
    send: { to: 'sunniva@harbour-hall.example.com', subject: 'Revised fee for the balcony',
      body: 'Dear Sunniva,\n\nAs promised, the revised fee covers the balcony panels and one more evening of measurements. The board can have it before Friday.\n\nBest wishes' } },
  { kind: 'decision', title: 'Order oak panel samples', agent: 'Survey', hoursAgo: 0.2, client: 'Harbour Hall',
    actionType: 'vemra_task_create', payload: { title: 'Order oak panel samples', folder_name: 'Harbour Hall', list_name: 'Rehearsal rooms' },
    where: 'Harbour Hall / Rehearsal rooms', summary: 'Sunniva wants to hold a sample before the board meets. The joiner needs three days.' },
  { kind: 'question', title: 'Which lots of the Galway tender should we bid for?', agent: 'Tender', hoursAgo: 0.6, client: 'Museum of Tides',
    options: ['The galleries', 'The auditorium', 'Both'], summary: 'Two of the four lots fit us. Bidding for both takes about six more days.' },
  { kind: 'decision', title: 'File the classroom measurements', agent: 'Survey', hoursAgo: 2, client: 'Alameda School',
    actionType: CORTEX_FILING_ACTION, payload: { title: 'Classroom measurements, second visit', folder_name: 'Alameda School' },
    where: 'Cortex / Alameda School', summary: 'Reverberation fell from 1.1 s to 0.6 s in all four classrooms.' },
  { kind: 'question', title: 'Who should sign the Ostrava site report?', agent: 'Survey', hoursAgo: 3, client: 'Ostrava Conservatory', options: [] },
  { kind: 'call', title: '', agent: 'Minutes', hoursAgo: 4, summary: 'The notes are ready to be checked.' },
  { kind: 'decision', title: 'Tell the site team about the new start time', agent: 'Follow-up', hoursAgo: 5,
    actionType: 'send_slack', payload: {},
    send: { to: '#site-team', inHours: 16, body: 'We start at seven tomorrow.\nThe hall is ours until the orchestra arrives at ten.' } },
  { kind: 'review', title: 'Slides for the Harbour Hall board', agent: 'Vemra', hoursAgo: 6, client: 'Harbour Hall', summary: 'Twelve slides. The costs on slide 9 are still estimates.' },
  { kind: 'decision', title: 'Check for new tenders every morning', agent: 'Vemra', hoursAgo: 8,
    actionType: 'set_agent_schedule', payload: { target_agent_name: 'Tender', mode: 'set', schedule_label: 'Weekdays at 07:00' } },
  { kind: 'knowledge', title: 'Two documents disagree about the noise limit', agent: 'Vemra', hoursAgo: 20, client: 'Ostrava Conservatory',
    summary: 'The brief allows 25 dB in the practice rooms, the contract 30 dB.' },
  { kind: 'decision', title: 'Pay the calibration invoice', agent: 'Vemra', hoursAgo: 23, actionType: 'pay_invoice', payload: { name: 'Invoice 2291' },
    cannotDecide: { reason: 'needs_permission', sentence: 'Payments are approved by Daniel Whitcombe.' } },
  { kind: 'decision', title: 'Raise the priority of a measurement', agent: 'Survey', hoursAgo: 27, client: 'Harbour Hall',
    actionType: 'update_task', payload: { task_title: 'Measure row 3, seat 4', list_name: 'Seat measurements', priority: 'high' } },
  { kind: 'decision', title: 'Move a measurement to the rehearsal rooms', agent: 'Survey', hoursAgo: 30, client: 'Harbour Hall',
    actionType: 'move_task', payload: { task_title: 'Measure row 2, seat 1', target_list_name: 'Rehearsal rooms' } },
  { kind: 'decision', title: 'Send the newsletter', agent: 'Follow-up', hoursAgo: 49, actionType: 'draft_newsletter', payload: { subject: 'How a quiet classroom sounds' },
    status: 'needs_account_choice' },
  { kind: 'decision', title: 'Keep write-ups to one page', agent: 'Vemra', hoursAgo: 55, actionType: 'update_agent_instructions', payload: { target_agent_name: 'Minutes' } },
  { kind: 'decision', title: 'Import last year’s measurements', agent: 'Survey', hoursAgo: 75, actionType: 'import_csv_rows', payload: { file_name: 'measurements.csv' },
    cannotDecide: { reason: 'needs_input', sentence: 'Say which column holds the room before the rows are imported.' } },
  { kind: 'decision', title: 'Publish the studio’s new profile', agent: 'Vemra', hoursAgo: 100, actionType: 'update_company_profile', payload: {},
    cannotDecide: { reason: 'needs_preview', sentence: 'Decide this in Vemra.' } },
  { kind: 'decision', title: 'Stop the Friday digest', agent: 'Vemra', hoursAgo: 125, actionType: 'set_agent_schedule', payload: { target_agent_name: 'Follow-up', mode: 'clear' } },
  { kind: 'decision', title: 'Reorder microphone windscreens', agent: 'Survey', hoursAgo: 190, actionType: 'reorder_product', payload: {}, productName: 'Windscreen, 90 mm' },
  { kind: 'knowledge', title: 'The travel policy is a year old', agent: 'Vemra', hoursAgo: 220, summary: 'Its mileage rate may be out of date.' },
  { kind: 'question', title: 'May I name the hospital as a reference?', agent: 'Tender', hoursAgo: 260, options: ['Yes', 'No'] },

  { kind: 'decision', title: 'Book the hall for a night measurement', agent: 'Survey', hoursAgo: 26, status: 'applied',
    actionType: 'vemra_task_create', payload: { title: 'Book the hall', folder_name: 'Harbour Hall', list_name: 'Main hall' } },
  { kind: 'decision', title: 'File the insurance summary', agent: 'Survey', hoursAgo: 52, status: 'applied',
    actionType: CORTEX_FILING_ACTION, payload: { title: 'Insurance summary', folder_name: 'Finance' } },
  { kind: 'decision', title: 'File the board minutes', agent: 'Minutes', hoursAgo: 60, status: 'applied',
    actionType: CORTEX_FILING_ACTION, payload: { title: 'Board minutes, autumn', folder_name: 'Leadership' } },
  { kind: 'decision', title: 'Pause the tender search', agent: 'Vemra', hoursAgo: 80, status: 'rejected', actionType: 'pause_agent', payload: { target_agent_name: 'Tender' } },
  { kind: 'decision', title: 'Send Pavel the site photos', agent: 'Follow-up', hoursAgo: 130, status: 'failed', actionType: 'send_email_message', payload: {},
    send: { to: 'pavel@ostrava-conservatory.example.com', subject: 'Photos from the site', body: 'Dear Pavel, here are the photos.' } },
  { kind: 'decision', title: 'File the hotel’s floor plans', agent: 'Survey', hoursAgo: 300, status: 'applied', isUndone: true,
    actionType: CORTEX_FILING_ACTION, payload: { title: 'Floor plans', folder_name: 'Sundial Hotels' } },
]

/** The inbox of the smaller workspaces. */
export const SMALL_WORKSPACE_SEEDS: readonly ItemSeed[] = [
  { kind: 'question', title: 'Which school do we visit first?', agent: 'Minutes', hoursAgo: 5, options: [] },
]

/**
 * The first word has to be the first name of whoever wrote the mention. `seedInbox` compares it
 * with the owner's name and leaves out a match, so Noor gets the other two.
 */
export const MENTION_SEEDS = [
  { title: 'Idris mentioned you in “Balcony echo”', hoursAgo: 0.4 },
  { title: 'Noor mentioned you in the brief of Main hall', hoursAgo: 7 },
  { title: 'Daniel mentioned you in a comment on an expense claim', hoursAgo: 31 },
]

/** Arrives by command, and fills a long inbox. */
export function arrivalSeed(number: number, hoursAgo: number): DecisionSeed {
  // Different numbers give different titles and so different ids. A number used twice in one inbox
  // would replace the item that is there.
  const title = `Check noise log ${number}`
  // On approval this title becomes the task's, in the list “Night noise” if the caller can write
  // to it.
  const payload = { title, folder_name: 'Larkfield Hospital', list_name: 'Night noise' }
  // Without a status it is pending, so it adds one to the items that wait.
  return { kind: 'decision', title, agent: 'Survey', hoursAgo, actionType: 'vemra_task_create', payload }
}
