/*
 * Shows the cards of a board in three gallery specimens, which `Section` puts one below the other.
 * The first wraps cards in different providers, and the cards take their sources, footnotes, tone
 * and flatness from these. The second feeds one number to figures in boxes of different widths and
 * sets fixed comparisons beside them. The third mounts a grid of cards again on demand and leads a
 * link to one of them. The sample data are constants built once, when the module loads, and the
 * state belongs to the second and third specimens.
 */
import { useRef, useState } from 'react'
import { Specimen } from '../../../../renderer/shared/gallery/specimen'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { ChatCardFlatProvider, ChatCardWidthProvider, TileRowCellProvider } from '../../contract/card-surroundings'
import { formatMetricValue } from '../../contract/figure-format'
import { COMPARISON_COPY } from '../../series/comparison/comparison-copy'
import { a2uiMovementBetween } from '../../series/comparison/movement'
import { AnimatedFigure } from '../animated-figure'
import { A2uiTableChangeCell } from '../changes/change-cells'
import { A2uiComparison, A2uiDeltaBadge } from '../changes/comparison'
import { tableChangeCell } from '../changes/table-changes'
import { A2uiCardEntrance } from '../entrance/card-mount'
import { CARD_ANCHOR_ATTRIBUTE, useCardDeepLink } from '../entrance/use-card-deep-link'
import { KpiFigure } from '../kpi-figure'
import { ChartNote, TitledNoteCard } from './card-notes'
import { CardSourceConnectorsProvider } from './card-sources'
import { CardTitle } from './card-title'
import { ChartFootnotes } from './chart-footnotes'
import { ChatCard } from './chat-card'
import { DatasetFullNoteCell, DatasetNoticesMark } from './dataset-marks'
import { SampleDataMark } from './sample-data-mark'

/**
 * Both windows hold 28 days when February has 28. The text is handed on as it stands, and no
 * number here is worked out from it.
 */
const WINDOWS = 'Mar 2–29 vs Feb 2–Mar 1'
/**
 * 512 against 480 is 32 more, a fifteenth of the prior value. More orders count as better.
 */
const rise = a2uiMovementBetween({
  current: 512,
  prior: 480,
  magnitudeText: (size) => `${size} orders`,
  polarity: 'higher-is-better',
  windowText: WINDOWS,
})
/**
 * A prior value of zero leaves nothing to divide by, so this pair has a size of 40 but no
 * percentage. The current value is also below zero.
 */
const fall = a2uiMovementBetween({
  current: -40,
  prior: 0,
  magnitudeText: (size) => formatMetricValue(size, 'currency'),
  polarity: 'higher-is-better',
  windowText: WINDOWS,
})
/**
 * Two connectors form the basis here, so the card that gets it names no single `connector`.
 */
const CALCULATED = { derived: { op: 'divide', terms: [] }, basis: ['stripe', 'shopify'] }
/**
 * The line break matters: the popover keeps it, while the cell clamps the same text to one line.
 */
const FULL_TEXT = 'The launch moved to May.\nAsk Noor before anything is announced, and keep the old banner until then.'

export const TITLE = 'Cards of a board'

export function Section() {
  return (
    <>
      <Cards />
      <Figures />
      <LinkedCards />
    </>
  )
}

/**
 * The surroundings reach a card through context, so each provider has to enclose the card that it
 * affects. `ChatCard` takes the flat setting and resets it for the cards within, and its flat look
 * also removes the `p-4` of its direct child. The note cell gets one string as both its short and
 * its full text, so the clamp alone does the shortening.
 */
function Cards() {
  return (
    <Specimen title="Sources, footnotes, notes">
      <CardSourceConnectorsProvider connector="shopify" account={{ connector: 'shopify', name: 'Tidewell EU' }}>
        <ChartFootnotes lines={['Weeks run Monday to Sunday.', 'The last one is in progress.']}>
          <TitledNoteCard title="Sales by week">An account, and two footnotes.</TitledNoteCard>
        </ChartFootnotes>
      </CardSourceConnectorsProvider>
      <CardSourceConnectorsProvider provenanceOf={CALCULATED}>
        <TitledNoteCard title="Sales for each payment, with a title that is far too long">Calculated.</TitledNoteCard>
      </CardSourceConnectorsProvider>
      <CardSourceConnectorsProvider connector="github" fileOrigin="google_drive">
        <ChartNote title="Stock" message="No rows to show yet." notes={['Read yesterday']} />
      </CardSourceConnectorsProvider>
      <ChatCard tone="amber">
        <div className="p-4">
          <CardTitle>Amber</CardTitle>
          <DatasetNoticesMark notices={[{ text: 'Only the first 500 rows are shown.' }]} />
          <DatasetFullNoteCell label="Note" shortText={FULL_TEXT} fullText={FULL_TEXT} />
        </div>
      </ChatCard>
      <ChatCardFlatProvider value>
        <ChatCard>
          <div className="p-4">
            <CardTitle>Flat</CardTitle>
          </div>
        </ChatCard>
      </ChatCardFlatProvider>
      <div className="w-72">
        <SampleDataMark>
          <TitledNoteCard title="Sample">Not the workspace’s own.</TitledNoteCard>
        </SampleDataMark>
      </div>
    </Specimen>
  )
}

function Figures() {
  // Each press multiplies by 7.3, so the text grows longer in boxes that stay the same: 1234.5,
  // 9011.85, about 65,786 and so on. The sixth press gives about 187 million, which is above 1e8,
  // so the seventh returns to 1234.5.
  const [value, setValue] = useState(1234.5)
  // Formatted from the same value and as the same currency that `AnimatedFigure` gets, so that the
  // text and the moving figure agree.
  const text = formatMetricValue(value, 'currency')
  return (
    <Specimen title="A figure that changes, in a narrow box, in a row of tiles; changes">
      <FoundationButton onClick={() => setValue((last) => (last > 1e8 ? 1234.5 : last * 7.3))}>Change</FoundationButton>
      {['w-60', 'w-32', 'w-16'].map((width) => (
        <div key={width} className={width}>
          <KpiFigure text={text}>
            <AnimatedFigure value={value} format="currency" />
          </KpiFigure>
        </div>
      ))}
      <div className="w-24">
        <TileRowCellProvider value>
          <KpiFigure text={text}>{text}</KpiFigure>
        </TileRowCellProvider>
      </div>
      <A2uiDeltaBadge title="Orders" comparison={rise} />
      <A2uiDeltaBadge title="Refunds" comparison={fall} />
      <A2uiDeltaBadge title="Sales" comparison={{ kind: 'refused', reason: COMPARISON_COPY.noPeriodPair }} />
      <div>
        <A2uiComparison compact comparison={rise} />
        <A2uiComparison compact comparison={fall} benchmark="last_year" />
        <A2uiComparison compact comparison={{ kind: 'refused', reason: COMPARISON_COPY.noPeriodPair }} />
      </div>
      {[5, -3, 0].map((change) => {
        const cell = tableChangeCell(change, `${change}%`)
        // A change without a cell draws nothing. The numbers serve as keys, so the list must not
        // repeat one.
        return cell && <A2uiTableChangeCell key={change} change={cell} />
      })}
    </Specimen>
  )
}

function LinkedCards() {
  // Shared by the grid and `useCardDeepLink`, which gets it as the place of the linked cards.
  const root = useRef<HTMLDivElement>(null)
  // Stays null until a link button is pressed. Pressing the same button again sets an equal
  // string, which changes no state.
  const [link, setLink] = useState<string | null>(null)
  // Used as the key of the grid: a new number makes React drop all the cards and mount them
  // afresh, which starts their entrance again. The link lives outside the grid and survives this.
  const [round, setRound] = useState(0)
  const highlighted = useCardDeepLink(root, link, undefined)
  // Gives `card-1` to `card-12`, which fill three rows of four. The ids in the link buttons must
  // be among these, since each card carries its id as its anchor.
  const ids = Array.from({ length: 12 }, (_, index) => `card-${index + 1}`)
  return (
    <Specimen title="Cards enter one after the other; a link leads to one">
      <FoundationButton onClick={() => setRound(round + 1)}>Enter again</FoundationButton>
      {['card-12', 'card-1'].map((id) => (
        <FoundationButton key={id} onClick={() => setLink(id)}>
          Link to {id}
        </FoundationButton>
      ))}
      <div ref={root} key={round} className="grid w-full grid-cols-4 gap-3">
        <ChatCardWidthProvider value>
          {ids.map((id, position) => (
            <A2uiCardEntrance key={id} position={position} stretch>
              <div
                {...{ [CARD_ANCHOR_ATTRIBUTE]: id }}
                tabIndex={-1}
                className={highlighted === id ? 'rounded-card ring-2 ring-accent' : undefined}
              >
                <TitledNoteCard title={id}>Its text</TitledNoteCard>
              </div>
            </A2uiCardEntrance>
          ))}
        </ChatCardWidthProvider>
      </div>
    </Specimen>
  )
}
