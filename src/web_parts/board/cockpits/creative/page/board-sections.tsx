/*
 * Draws the body of a board. The view's audience picks an ordered list of section keys, the keys
 * are turned into content from the client or agency record, and those without content drop out.
 * What remains is wrapped in providers that share angle tones and ad review among the cards; if
 * nothing remains, a notice takes its place. The same notice component serves the page around it
 * for boards that are unreadable, unavailable or not connected.
 */
import { ChartColumn } from 'lucide-react'
import { type ReactNode, useMemo } from 'react'
import { FoundationEmptyState } from '../../../../kit/controls/foundation-surfaces'
import { AdReviewProvider } from '../cards/ad-review'
import { AgencySection } from '../cards/agency-section'
import { AngleTonesProvider, boardAngleTones } from '../cards/angle-tones'
import { ClientCardSection, type ClientSectionKey } from '../cards/client-section'
import { InternalCardSection, type InternalSectionKey } from '../cards/internal-section'
import { type AdList, TALVRENN_BOARD_EMPTY } from '../copy'
import type { AgencyRecord, Audience, MakerChoice, ReadyClientBoard, TalvrennBoardView } from '../records'
import { WeeklyReport } from '../report/weekly-report'

type SectionKey = 'weeklyReport' | ClientSectionKey | 'agency' | InternalSectionKey

const CLIENT_SECTIONS: readonly SectionKey[] = ['weeklyReport', 'sprintAndMessaging', 'winningAds', 'numbers']

/** What each audience reads, in this order. */
const TALVRENN_BOARD_SECTIONS: Readonly<Record<Audience, readonly SectionKey[]>> = {
  exec: [...CLIENT_SECTIONS, 'agency'],
  client: CLIENT_SECTIONS,
  internal: ['agency', 'launchLeaderboard', 'clientLeaderboard'],
}

export type SectionInput = {
  readonly view: TalvrennBoardView
  readonly list: AdList
  readonly onList: (list: AdList) => void
  readonly onWeek: ((start: string) => void) | null
  /** As the board was drawn. */
  readonly makers: MakerChoice
}

export function BoardSections(input: SectionInput) {
  const { view } = input
  // Wrappers are made just for keys with content, so an empty array means that there is nothing to
  // show. For 'internal' with an agency whose `clientHealth` is empty, all three keys give null
  // and the notice below appears.
  const sections = TALVRENN_BOARD_SECTIONS[view.audience].flatMap((key) => {
    const content = creativeBoardSection(key, input)
    return content ? [<div key={key}>{content}</div>] : []
  })
  const client = 'client' in view && view.client.state === 'ready' ? view.client : null
  return (
    <div data-view={view.audience} className="grid min-w-0 gap-6">
      {sections.length === 0 ? (
        <NothingYet title={TALVRENN_BOARD_EMPTY.noClientsTitle} description={TALVRENN_BOARD_EMPTY.noClients} />
      ) : (
        <BoardCardsProvider board={client}>{sections}</BoardCardsProvider>
      )}
    </div>
  )
}

function creativeBoardSection(key: SectionKey, { view, ...report }: SectionInput): ReactNode {
  const client = 'client' in view ? view.client : null
  // An agency record without clients counts as none, which hides the agency section and both
  // leaderboards together.
  const agency = 'agency' in view && agencyHasClients(view.agency) ? view.agency : null
  switch (key) {
    case 'weeklyReport':
      // A client that isn't ready gets its notice from this key alone. The other client sections
      // give false for it, so the notice isn't repeated for them, and for 'exec' the agency
      // section can still follow.
      if (client?.state === 'ready') return <WeeklyReport board={client} {...report} />
      return (
        client && <NothingYet title={TALVRENN_BOARD_EMPTY.noWeeksTitle} description={TALVRENN_BOARD_EMPTY.noWeeks} />
      )
    case 'sprintAndMessaging':
    case 'winningAds':
    case 'numbers':
      return client?.state === 'ready' && <ClientCardSection sectionKey={key} board={client} />
    case 'agency':
      return (
        agency && <AgencySection agency={agency} currentClientId={client?.state === 'ready' ? client.clientId : null} />
      )
    default:
      return agency && <InternalCardSection sectionKey={key} agency={agency} />
  }
}

function agencyHasClients({ clientHealth }: AgencyRecord): boolean {
  return clientHealth.length > 0
}

type BoardCardsProviderProps = { readonly board: ReadyClientBoard | null; readonly children: ReactNode }

/** Without a client nothing can be reviewed. The cards stay where they are when the client's first week arrives. */
function BoardCardsProvider({ board, children }: BoardCardsProviderProps) {
  // Remembered by board, so that the context value keeps its identity while the board is the same
  // object. A new map on each render would make the cards that read it render again.
  const tones = useMemo(() => board && boardAngleTones(board, board.angleOrder), [board])
  return (
    <AngleTonesProvider value={tones ?? NO_TONES}>
      <AdReviewProvider board={board}>{children}</AdReviewProvider>
    </AngleTonesProvider>
  )
}

/**
 * One shared map, so that the fallback keeps its identity between renders too. It can stand below
 * the component that uses it because it is read while rendering, after the module has run.
 */
const NO_TONES = new Map<string, number>()

type NothingYetProps = { readonly title: string; readonly description: string; readonly children?: ReactNode }

/** Stands where figures would be. */
export function NothingYet(props: NothingYetProps) {
  // The spread carries the children as well, such as the page's button for trying again.
  return <FoundationEmptyState surface="embedded" icon={<ChartColumn aria-hidden strokeWidth={1.5} />} {...props} />
}
