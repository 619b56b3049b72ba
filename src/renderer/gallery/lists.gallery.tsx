/*
 * Puts VirtualList under load with ten thousand rows and with nine thousand cards in rows of
 * three. The data is built once when the module loads, so choosing a row doesn't build it again.
 * Section holds the key of the chosen row, and each row compares its own key with it.
 */
import { useState } from 'react'
import { IconButton } from '../shared/controls/icon-button'
import { Pill } from '../shared/controls/pill'
import { TickBox } from '../shared/fields/tick-box'
import { Specimen } from '../shared/gallery/specimen'
import { CallIcon } from '../shared/icons/call-icon'
import { VirtualList } from '../shared/layout/virtual-list'

/**
 * Places count from 0 and names from 1, so the first row is task-1 and the last is task-10000.
 */
const ROWS = Array.from({ length: 10_000 }, (_, place) => ({ key: `task-${place + 1}`, title: `Task ${place + 1}` }))
/**
 * Must match the grid-cols-3 class in Section, which is written out by hand. With 4 here, the
 * fourth card would wrap to a second line and the row would outgrow its stated height.
 */
const CARDS_PER_ROW = 3
/**
 * Numbers run on across rows: place 1, column 2 gives 1 * 3 + 2 + 1, so "Call 6", and the last
 * card is "Call 9000". That keeps the titles unique, and they serve as the React keys of the
 * cards.
 */
const CARD_ROWS = Array.from({ length: 3_000 }, (_, place) => ({
  key: `cards-${place}`,
  cards: Array.from({ length: CARDS_PER_ROW }, (_, column) => `Call ${place * CARDS_PER_ROW + column + 1}`),
}))

export const TITLE = 'Rows and long lists'

/**
 * The sizeOf values have to agree with the markup. The 40 matches h-10 at Tailwind's default
 * scale, and the 88 has to cover a card together with the gap below it, which is why that gap is
 * padding inside the row. Change a row's height and its number together.
 */
export function Section() {
  // Holds one key and not a set, so ticking a row unticks the one before it. The same comparison
  // drives both the tick and the row's selected look.
  const [chosen, setChosen] = useState('task-2')
  return (
    <div className="grid gap-6 md:grid-cols-2">
      <Specimen title="ten thousand rows">
        <div className="h-80 w-full overflow-y-auto rounded-card border border-border bg-surface p-1">
          <VirtualList label="Tasks" items={ROWS} sizeOf={() => 40}>
            {({ key, title }) => (
              <div
                data-selected={key === chosen}
                className="list-row flex h-10 items-center gap-3 rounded-control px-2"
              >
                <TickBox
                  checked={key === chosen}
                  onChange={(isTicked) => setChosen(isTicked ? key : '')}
                  aria-label={title}
                />
                <span className="flex-1 truncate">{title}</span>
                <span data-row-actions>
                  <IconButton label={`More about ${title}`} size="icon-small">
                    <CallIcon name="more" className="size-4" />
                  </IconButton>
                </span>
                <Pill tone="amber">In progress</Pill>
                <span className="type-caption text-muted">Mar 12</span>
              </div>
            )}
          </VirtualList>
        </div>
      </Specimen>
      <Specimen title="nine thousand cards">
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: with nothing to focus inside, the keyboard scrolls it from here. */}
        <div tabIndex={0} className="h-80 w-full overflow-y-auto">
          <VirtualList label="Calls" items={CARD_ROWS} sizeOf={() => 88}>
            {({ cards }) => (
              <div className="grid grid-cols-3 gap-3 pb-3">
                {cards.map((title) => (
                  <div key={title} className="rounded-card border border-border bg-surface p-4 shadow-card">
                    <p className="type-strong">{title}</p>
                    <p className="type-caption text-muted">32 min</p>
                  </div>
                ))}
              </div>
            )}
          </VirtualList>
        </div>
      </Specimen>
    </div>
  )
}
