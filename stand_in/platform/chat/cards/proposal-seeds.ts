/*
 * Holds the fixed content of the proposal cards, and of two tool results that come without a
 * proposal: a refusal and a question about folders. A seed joins the name of a tool with the type,
 * title and payload of an action, and stageProposal turns it into a pending action plus the tool
 * call that the chat shows. The keys of PROPOSAL_SEEDS have two uses: a chat message is searched
 * for them, and the seeded chat derives its proposal ids from them. Renaming a key changes both.
 */
import type { AgentAction } from '../../actions/agent-action'

/**
 * The payload goes into the action as the same object, so nothing may write into it; an edit has
 * to give the action a new one. Some of its keys steer the approval. The recap sets
 * recipient_missing and has no recipient_email, so approving it is refused until an edit adds an
 * address. The task's list_name must match a list that the approver can write to.
 */
export type ProposalSeed = Pick<AgentAction, 'actionType' | 'title' | 'payload'> & {
  /**
   * Only names the call in the chat. What an approval does depends on actionType: the task becomes
   * a real one because its type is vemra_task_create, not because of its tool.
   */
  readonly tool: string
  /**
   * Reaches the app only through the GET route, which sends null when a seed has none. The tool's
   * result doesn't contain it.
   */
  readonly rationale?: string
  /**
   * Goes out twice: in the tool's result, where the key vanishes from the JSON if it isn't set,
   * and in the GET route's answer, where it becomes false.
   */
  readonly selfConfirm?: true
  /** It can't be rejected without a reason of the person's own. */
  readonly needsReason?: true
}

/**
 * The part in angle brackets is Slack's markup for a mention, with a user id and a label, so the
 * text also shows how a card copes with it.
 */
const BALCONY_NEWS =
  'The oak samples for the balcony arrive on Thursday. <@U04IDRIS01|Idris> will take them to the hall.'

/**
 * Builds a new payload on each call, and the text comes last, so it wins over a text in the
 * destination. The destination can hold a channel, a targetLabel or both.
 */
export const slackSeed = (destination: object, text: string): ProposalSeed => ({
  tool: 'propose_slack_message',
  actionType: 'send_slack',
  title: 'A message for Slack',
  payload: { ...destination, text },
})

/** By the word that asks for each: "Propose a recap". */
export const PROPOSAL_SEEDS = {
  rename: {
    tool: 'propose_rename_list',
    actionType: 'rename_list',
    title: 'Rename “Seat measurements” to “Seats and aisles”',
    payload: { list_name: 'Seats and aisles' },
  },
  folder: {
    tool: 'propose_create_folder',
    actionType: 'create_folder',
    title: 'Harbour Hall, phase two',
    payload: { name: 'Harbour Hall, phase two' },
    selfConfirm: true,
  },
  contracts: {
    tool: 'pandadoc_import_contracts',
    actionType: 'propose_import_pandadoc',
    title: 'Import the signed contracts',
    payload: {
      preview: {
        contractCount: 3,
        datesReadFor: 2,
        truncated: false,
        titles: ['Hall acoustics, phase two', 'Ward survey', 'Studio lease'],
      },
      clientDateProposals: [
        {
          match: 'matched',
          clientName: 'Harbour Hall',
          title: 'Hall acoustics, phase two',
          start: '2026-09-01',
          end: '2027-08-31',
        },
        { match: 'no_client_match', title: 'Studio lease' },
      ],
      contract_details_withheld: false,
    },
  },
  import: {
    tool: 'asana_import_space',
    actionType: 'propose_import_asana',
    title: 'Import the old site work',
    payload: {
      sourceLabel: 'Asana',
      sourceScopeName: 'Site work',
      targetSpaceName: 'Projects',
      targetSpaceStrategy: 'reuse',
      plan: {
        counts: { folders: 2, lists: 7, tasks: 214, subtasks: 60, comments: 480, attachments: 35 },
        estimatedCounts: { comments: true },
        unreversibleWarning: 'An import can’t be undone.',
        sampleTasks: [{ title: 'Calibrate the loudspeaker', status: 'done' }, { title: 'Measure the choir loft' }],
        errors: [{ kind: 'project', reason: '“Archive” is private' }],
        statusFieldCandidates: [
          { gid: '1201', name: 'Stage' },
          { gid: '1202', name: 'Review state' },
        ],
      },
    },
  },
  scorecard: {
    tool: 'propose_call_scorecard_change',
    actionType: 'call_scorecard_change',
    title: 'Score first calls with new clients',
    rationale: 'In four of the last ten first calls, nobody asked about the budget.',
    payload: {
      mode: 'create',
      starter: 'discovery',
      scorecard_name: 'First calls',
      change_summary: 'Three questions: the room, the budget, the date',
      recipe: { questions: ['room', 'budget', 'date'] },
    },
  },
  deck: {
    tool: 'propose_slide_deck',
    actionType: 'create_slide_deck',
    title: 'Slides for the hall’s board',
    rationale: 'The board meets next week and has asked for the results.',
    payload: {
      title: 'Harbour Hall: first results',
      slides: [{ heading: 'What we measured' }, { heading: 'The balcony echo' }, { heading: 'Three ways to treat it' }],
      oracleSnapshot: { window: { startDate: '2026-03-01', endDate: '2026-03-15', timezone: 'Europe/Oslo' } },
    },
  },
  task: {
    tool: 'propose_vemra_task',
    actionType: 'vemra_task_create',
    title: 'Order the oak samples',
    payload: {
      title: 'Order the oak samples',
      description: 'Three slat widths, oiled and untreated, delivered to the stage door.',
      list_name: 'Seat measurements',
      agency_client_name: 'Harbour Hall',
      priority: 'high',
      proposed_owner_name: 'Henrik',
      assignee_resolution: 'unresolved',
    },
  },
  slack: slackSeed({ channel: 'C04HARBOUR1', targetLabel: '#harbour-hall' }, BALCONY_NEWS),
  recap: {
    tool: 'propose_client_recap_email',
    actionType: 'send_client_recap_email',
    title: 'Recap of Monday’s call',
    payload: {
      recipient_missing: true,
      subject: 'What we agreed on Monday',
      body: 'Thank you for your time. We agreed on **two things**:\n\n- We measure the balcony again.\n- You get oak samples by Friday.',
    },
  },
  email: {
    tool: 'propose_send_email',
    actionType: 'send_email_message',
    title: 'Ask Sunniva for an evening in the hall',
    rationale: 'The hall’s calendar for spring closes on Friday.',
    needsReason: true,
    payload: {
      recipient_name: 'Sunniva Lie',
      recipient_email: 'sunniva@harbour-hall.example.com',
      cc_emails: ['stage.management.and.technical.planning@productions.harbour-hall.example.com'],
      subject: 'An evening for the second measurement',
      body: 'Dear Sunniva,\n\nCould we have the hall for three quiet hours next week? Any evening works for us.\n\nMaren',
    },
  },
} satisfies Record<string, ProposalSeed>

/**
 * Its result has no action id, and no action is staged for it, so there is nothing to approve or
 * reject.
 */
export const REFUSAL_STEP = {
  tool: 'propose_delete_folder',
  result: {
    ok: false,
    title: 'Delete “Harbour Hall”',
    error: 'folder_not_empty',
    message: 'This folder still has open tasks.',
  },
}

/**
 * The two share a name, so only the id and the created label tell them apart. A choice is accepted
 * only if it names one of these ids.
 */
export const DECKS_FOLDERS = [
  { id: 'decks-1', name: 'Company decks', createdLabel: 'created in March', url: 'https://files.example.com/decks-1' },
  { id: 'decks-2', name: 'Company decks', createdLabel: 'created in June', url: 'https://files.example.com/decks-2' },
]

/**
 * The serialized result doubles as the mark of an open question: chooseDecksFolder compares the
 * saved message with it, character by character. Whoever saves this step must serialize this very
 * result, since another order of keys would already read as "not waiting". The title comes from
 * the deck seed, because that is what gets staged after the choice.
 */
export const DECKS_CHOICE_STEP = {
  tool: 'propose_slide_deck',
  args: { title: PROPOSAL_SEEDS.deck.title },
  result: {
    ok: false,
    reason: 'company_decks_choice',
    question: 'Two folders are called “Company decks”. Which one should I use?\nWait for the answer.',
    folders: DECKS_FOLDERS,
  },
}
