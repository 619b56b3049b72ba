/*
 * Chooses a scripted answer by looking for topic words in the message, and falls back to a
 * greeting. A script is a row of steps, tool calls with prepared results and then a text. The
 * thread routes hand it to a run, and the seeded chats turn it into stored messages. The steps of
 * a topic are the same objects in each answer, so callers have to copy them before changing
 * anything.
 */
import type { AgentScript } from '../agents/agent-run'
import type { Agent } from './chat-thread'

type Steps = AgentScript['steps']

/**
 * A count of 3 gives the ids 0, 1 and 2. A count of 0 gives an empty list, like a search that
 * found nothing.
 */
const results = (count: number) => ({ results: Array.from({ length: count }, (_, id) => ({ id })) })

/** The first topic that the message mentions decides the answer. The platform's README lists them. */
const TOPICS: readonly { readonly mention: RegExp; readonly steps: Steps }[] = [
  {
    mention: /research|panel/i,
    steps: [
      { tool: 'web_search', args: { query: 'acoustic panels for concert halls' }, result: results(8) },
      { tool: 'fetch_url', result: { ok: true } },
      { tool: 'fetch_url', result: { ok: true } },
      { tool: 'google_sheets_read_range', result: results(24) },
      { tool: 'drive_search_files', result: results(3) },
      {
        text: `Three kinds of panel suit a hall of this size.

| Panel | Absorption at 500 Hz | Price per m² |
| --- | --- | --- |
| Slatted oak | 0.65 | €210 |
| Wood wool | 0.80 | €64 |
| Stretched fabric | 0.95 | €118 |

I would use **slatted oak** on the side walls and keep the fabric for the rear wall, where the echo starts. The reasoning is in [this guide](https://guides.example.com/choosing-acoustic-panels).`,
      },
    ],
  },
  {
    mention: /invoice/i,
    steps: [
      { tool: 'hubspot_search_deals', result: results(2) },
      { tool: 'quickbooks_list_invoices', result: { ok: false, message: 'the connection has expired' } },
      { text: 'I found both deals, but I couldn’t read the invoices. Daniel can reconnect the accounts on the web.' },
    ],
  },
  {
    mention: /task/i,
    steps: [
      { tool: 'search_tasks', result: results(0) },
      { tool: 'create_task', args: { title: 'Book the second measurement' }, result: { status: 'created' } },
      { tool: 'create_task', args: { title: 'Send the panel samples' }, result: { status: 'created' } },
      { text: 'I added two tasks:\n\n1. Book the second measurement\n2. Send the panel samples' },
    ],
  },
  {
    mention: /dashboard/i,
    steps: [
      { tool: 'save_dashboard', result: { status: 'saved' } },
      { text: 'The dashboard is saved. It shows booked hours by client for this quarter.' },
    ],
  },
  {
    mention: /report/i,
    steps: [{ text: ['Stalls', 'Balcony', 'Stage', 'Choir loft', 'Foyer'].map(section).join('\n\n') }],
  },
]

export function writeChatAnswer(agent: Agent, message: string): AgentScript {
  // The order of the topics matters: "Write a report on the research" gets the research answer,
  // because that topic comes first. The words also match inside longer ones, such as "tasks". An
  // empty message matches none and gets the greeting.
  const steps = TOPICS.find(({ mention }) => mention.test(message))?.steps
  // The bold words are ones that the topics match, so sending one of these suggestions leads to a
  // scripted answer.
  const greeting = `This is ${agent.name}. I can help with that. For example, ask me to:

- **research** acoustic panels
- add a **task**
- check an **invoice**
- write a **report**`
  return { agentId: agent.id, steps: steps ?? [{ text: greeting }] }
}

/**
 * Each room is 0.2 s below the one before it: 2.1 s for the stalls, 1.9 s for the balcony and 1.3
 * s for the foyer at index 4. This has to stay a function declaration, because the topics above
 * call it while the module loads.
 */
function section(room: string, index: number) {
  return `### ${room}

The reverberation time is **${(2.1 - index * 0.2).toFixed(1)} s** at 500 Hz, measured at six positions with the room empty. Speech stays clear at the front, and loses definition towards the rear wall.

- Keep the hard surfaces near the source.
- Add absorption where the late reflection starts.`
}
