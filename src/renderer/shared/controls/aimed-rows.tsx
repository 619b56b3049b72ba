import { Component, createRef, type MouseEvent, type ReactNode } from 'react'

/** Nobody sees a row arrive, aims at it and has clicked any sooner. */
const NEW_MS = 700

type Place = { readonly row: Element; readonly box: DOMRect; readonly leftAt: number }

/**
 * For lists whose rows (`li`) may move while a hand is on its way to one of their buttons. A click does nothing where
 * another row has just stood, unless that is the row clicked last: people wait for what takes its place. Keys always
 * count, and so do buttons that open their row, which have `aria-expanded`.
 *
 * React requires a class for a look at the page just before an update.
 */
export class AimedRows extends Component<{ readonly children: ReactNode }> {
  private readonly list = createRef<HTMLDivElement>()
  /** Where the rows stood on the screen before the latest updates. */
  private places: readonly Place[] = []
  private lastClicked: Element | null = null
  private isMissed = false

  override getSnapshotBeforeUpdate() {
    const leftAt = performance.now()
    const rows = [...(this.list.current?.querySelectorAll('li') ?? [])]
    const places = rows.map((row) => ({ row, box: row.getBoundingClientRect(), leftAt }))
    this.places = [...this.places.filter((place) => leftAt - place.leftAt < NEW_MS), ...places]
    return null
  }

  override componentDidUpdate() {} // React demands it beside the one above.

  private readonly onClick = (event: MouseEvent) => {
    const { target, clientY: y, timeStamp, detail } = event
    const clicked = target instanceof Element && target.closest('li button:not([aria-expanded])')?.closest('li')
    if (!clicked || detail === 0) return
    const hasTakenPlaceOf = ({ row, box, leftAt }: Place) =>
      row !== clicked && row !== this.lastClicked && box.top <= y && y < box.bottom && timeStamp - leftAt < NEW_MS
    // The second half of a double click shares the first one's fate.
    if (detail === 1) this.isMissed = this.places.some(hasTakenPlaceOf)
    if (this.isMissed) event.stopPropagation()
    else this.lastClicked = clicked
  }

  /** The person moves the rows. */
  private readonly onWheel = () => {
    this.places = []
  }

  override render() {
    return (
      <div ref={this.list} className="contents" onClickCapture={this.onClick} onWheel={this.onWheel}>
        {this.props.children}
      </div>
    )
  }
}
