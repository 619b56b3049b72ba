/*
 * Frames a section of the board: the caller names the section, and its region and title are looked
 * up, so that panels don't carry their own.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { CockpitPanel } from '../../controls/cockpit-panel'
import { LEADERSHIP_BOARD_SECTIONS } from './board-sections'

type BoardPanelProps = {
  /**
   * The header and the kpis are excluded by type, so a panel can't end up with the header's empty
   * heading.
   */
  readonly section: Exclude<keyof typeof LEADERSHIP_BOARD_SECTIONS, 'header' | 'kpis'>
  /** Beside the heading: the chips of its sources, and its buttons. */
  readonly aside?: ReactNode
  readonly children: ReactNode
  readonly bodyClassName?: string
}

export function BoardPanel({ section, aside, children, bodyClassName }: BoardPanelProps) {
  const { region, heading } = LEADERSHIP_BOARD_SECTIONS[section]
  return (
    <CockpitPanel title={heading} region={region} aside={aside}>
      <div className={cx('grid min-w-0 gap-4', bodyClassName)}>{children}</div>
    </CockpitPanel>
  )
}

export function SubHeading({ children }: { readonly children: ReactNode }) {
  return <h3 className="wrap-anywhere type-strong">{children}</h3>
}
