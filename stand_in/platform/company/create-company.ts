/*
 * Builds the sample company: its workspaces, the roles people have in them, its clients and its
 * agents. Workspaces and memberships are fixed when the module loads, while `createCompany` works
 * out the clients' dates from the given time. Ids are derived from names through `stableId`, so
 * they stay equal between starts, and renaming something gives it another id.
 */
import { DAY_MS } from '../../../src/bridge/time/time-units'
import { PEOPLE, type Person } from './people'
import { stableId } from './stable-id'

export type Role = 'owner' | 'admin' | 'member' | 'guest'
export type Workspace = { readonly id: string; readonly name: string; readonly archived: boolean }
/**
 * Derived from the function's result, so a field added there is part of the type at once.
 */
export type Company = ReturnType<typeof createCompany>

/**
 * One entry of PEOPLE is left out on purpose of the data: it appears in no row below and so has no
 * workspace.
 */
const { maren, noor, idris, lucia, tomasz, aiko, priya, samuel, elena, daniel, yusuf, chloe } = PEOPLE

/** Tidewell designs how rooms sound: concert halls, schools, offices. Its second workspace is a charity for schools. */
const WORKSPACES = {
  tidewell: workspace('Tidewell Acoustics'),
  quietSchools: workspace('Quiet Schools'),
  instruments: workspace('Tidewell Instruments', true),
}

/**
 * A person may have different roles in different workspaces, but should stand only once per
 * workspace, because each matching row becomes a membership of its own. The order of the rows is
 * the order of the memberships.
 */
const MEMBERS: readonly { workspace: Workspace; role: Role; people: readonly Person[] }[] = [
  { workspace: WORKSPACES.tidewell, role: 'owner', people: [maren] },
  { workspace: WORKSPACES.tidewell, role: 'admin', people: [noor, daniel] },
  {
    workspace: WORKSPACES.tidewell,
    role: 'member',
    people: [idris, lucia, tomasz, aiko, priya, samuel, elena, yusuf],
  },
  { workspace: WORKSPACES.tidewell, role: 'guest', people: [chloe] },
  { workspace: WORKSPACES.quietSchools, role: 'owner', people: [lucia] },
  { workspace: WORKSPACES.quietSchools, role: 'member', people: [maren, idris, aiko] },
  { workspace: WORKSPACES.instruments, role: 'owner', people: [yusuf] },
  { workspace: WORKSPACES.instruments, role: 'member', people: [maren, tomasz] },
]

/** The one company that every service's data is about. Its days are counted from the day of the start. */
export function createCompany(now: number) {
  // The contact's address joins the lower-case first name with a site made from the client's name:
  // 'Harbour Hall' becomes 'harbour-hall'. `since` keeps the first ten characters of the ISO time,
  // which is the date in UTC.
  const client = (name: string, city: string, contact: string, daysWithUs: number) => ({
    id: stableId('client', name),
    name,
    city,
    contact: { name: contact, email: `${contact.split(' ')[0]?.toLowerCase()}@${siteName(name)}.example.com` },
    since: new Date(now - daysWithUs * DAY_MS).toISOString().slice(0, 10),
  })
  return {
    people: Object.values(PEOPLE),
    workspaces: WORKSPACES,
    clients: [
      client('Harbour Hall', 'Bergen', 'Sunniva Lie', 612),
      client('Ostrava Conservatory', 'Ostrava', 'Pavel Kratochvil', 431),
      client('Alameda School', 'Valencia', 'Carmen Ortiz', 288),
      client('Kiyose Library', 'Tokyo', 'Haruto Mori', 203),
      client('Larkfield Hospital', 'Leeds', 'Grace Adeyemi', 164),
      client('Sundial Hotels', 'Lisbon', 'Rui Matos', 97),
      client('Grain Street Offices', 'Rotterdam', 'Femke Visser', 41),
      client('Museum of Tides', 'Galway', 'Niamh Brennan', 9),
    ],
    /** Answers in a chat where no other agent was asked. Every workspace has it. */
    manager: agent('Vemra', 'Finds things, and passes work to the right agent'),
    agents: [
      agent('Minutes', 'Writes up calls and lists what was promised'),
      agent('Survey', 'Turns site measurements into a first report'),
      agent('Tender', 'Reads calls for tender and marks what fits us'),
      agent('Follow-up', 'Drafts the e-mail after a client meeting'),
    ],
    // `includes` compares objects by identity, so this needs the very object from PEOPLE; a copy
    // with the same id has no memberships. Somebody without a row gets an empty list.
    membershipsOf: (person: Person) =>
      MEMBERS.filter(({ people }) => people.includes(person)).map(({ workspace, role }) => ({ workspace, role })),
  }
}

function workspace(name: string, archived = false): Workspace {
  return { id: stableId('workspace', name), name, archived }
}

function agent(name: string, purpose: string) {
  return { id: stableId('agent', name), name, purpose }
}

function siteName(name: string) {
  return name.toLowerCase().replaceAll(' ', '-')
}
