/*
 * Draws the library's home page and the page that lists all clients. Both sort the tree's nodes
 * with `railRows` and turn them into cards with `entryOf`. The choice between cards and graph
 * belongs to the caller: the toggle reports a press, and the page changes once the new `view`
 * comes back.
 */
import type { ReactNode } from 'react'
import { SEGMENT_CLASS, SEGMENTS_CLASS } from '../../shared/controls/segmented-radio'
import { CORTEX_COPY } from '../cortex-copy'
import { CLIENTS_KEY, railRows } from '../tree/tree-nodes'
import type { CortexView } from '../tree/use-marks'
import { CardSection, type CortexCardEntry, entryOf } from './cards'
import type { CortexBrowse } from './cortex-browse'
import { Crumbs, HOME_CRUMB, PageHead } from './page-head'

/**
 * Each name is also the key of its button's label in `CORTEX_COPY`, so a new view needs a text
 * under the same name.
 */
const VIEWS = ['library', 'graph'] as const

type ViewToggleProps = { view: CortexView; onChoose: (view: CortexView) => void }

/** The whole knowledge base, as cards or as the graph. */
export function HomeView({ browse, graph, ...toggle }: ViewToggleProps & { browse: CortexBrowse; graph: ReactNode }) {
  // The graph element comes ready from the caller but is mounted only while its view is chosen.
  return (
    <>
      <Crumbs items={[{ label: CORTEX_COPY.title }]} />
      <PageHead icon="brain" title={CORTEX_COPY.title} actions={<ViewToggle {...toggle} />} />
      {toggle.view === 'graph' ? (
        graph
      ) : (
        <>
          <PinnedSection browse={browse} />
          <CardSection label={CORTEX_COPY.spaces} entries={spaceEntries(browse)} now={browse.now} />
        </>
      )}
    </>
  )
}

export function ClientsView({ browse }: { browse: CortexBrowse }) {
  const entries = railRows(browse.nodes).clients.map((client) => entryOf(browse, client))
  return (
    <>
      <Crumbs items={[HOME_CRUMB(browse), { label: CORTEX_COPY.clients }]} />
      <PageHead icon="clients" title={CORTEX_COPY.clients} />
      <CardSection label={CORTEX_COPY.clients} entries={entries} now={browse.now} />
    </>
  )
}

function ViewToggle({ view, onChoose }: ViewToggleProps) {
  return (
    <fieldset aria-label={CORTEX_COPY.view} className={SEGMENTS_CLASS}>
      {VIEWS.map((choice) => (
        <button
          key={choice}
          type="button"
          className={SEGMENT_CLASS}
          aria-pressed={choice === view}
          onClick={() => onChoose(choice)}
        >
          {CORTEX_COPY[choice]}
        </button>
      ))}
    </fieldset>
  )
}

function PinnedSection({ browse }: { browse: CortexBrowse }) {
  const entries = browse.pinned.map((node) => entryOf(browse, node))
  // The comparison matters: `entries.length && …` would print a bare 0 when nothing is pinned.
  return entries.length > 0 && <CardSection label={CORTEX_COPY.pinned} entries={entries} now={browse.now} />
}

function spaceEntries(browse: CortexBrowse): CortexCardEntry[] {
  const { company, clients, clientsCount, spaces } = railRows(browse.nodes)
  // Made by hand, because Clients is a gathering of nodes and not a node itself. The nulls leave
  // it without an age and without pin controls.
  const allClients: CortexCardEntry = {
    key: CLIENTS_KEY,
    name: CORTEX_COPY.clients,
    icon: 'clients',
    count: clientsCount,
    countUnit: null,
    updatedAt: null,
    pin: null,
    // There is no node to give to `openNode`, so it opens by key.
    onOpen: () => browse.openKey(CLIENTS_KEY),
  }
  // The order is fixed: company, Clients, then the spaces. Without a company, but with three
  // clients and two spaces, this gives three cards, as the clients share one.
  return [
    ...(company ? [entryOf(browse, company)] : []),
    ...(clients.length > 0 ? [allClients] : []),
    ...spaces.map((space) => entryOf(browse, space)),
  ]
}
