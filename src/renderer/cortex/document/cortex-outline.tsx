import { type RefObject, useEffect, useState } from 'react'
import { cx } from '../../shared/cx'
import { motionSafeScrollIntoView } from '../../shared/layout/motion-safe-scroll-into-view'
import { DOCUMENT_COPY } from './document-copy'

/** The app's markdown starts at level 3, the editor at level 1. */
const HEADINGS = 'h1, h2, h3, h4'
/** Reading every heading of a long text is too slow for each key. */
const UPDATE_DELAY_MS = 100

type Outline = readonly { readonly position: number; readonly text: string; readonly level: number }[]

/** The headings of whatever is rendered in `bodyRef`, as it changes. It shows only where the page is wide. */
export function CortexOutline({ bodyRef }: { bodyRef: RefObject<HTMLElement | null> }) {
  const [outline, setOutline] = useState<Outline>([])
  useEffect(() => {
    const body = bodyRef.current
    if (!body) return
    const update = () => {
      const next = readOutline(body)
      setOutline((held) => (sameOutline(held, next) ? held : next))
    }
    let wait: ReturnType<typeof setTimeout> | undefined
    const changes = new MutationObserver(() => {
      clearTimeout(wait)
      wait = setTimeout(update, UPDATE_DELAY_MS)
    })
    changes.observe(body, { childList: true, subtree: true, characterData: true })
    update()
    return () => {
      changes.disconnect()
      clearTimeout(wait)
    }
  }, [bodyRef])

  function scrollTo(position: number) {
    const heading = bodyRef.current?.querySelectorAll<HTMLElement>(HEADINGS)[position]
    motionSafeScrollIntoView(heading, { block: 'start' })
    // Tab and a screen reader go on from there. The editor's elements are its own, and are left alone.
    if (!heading || heading.isContentEditable) return
    heading.tabIndex = -1
    heading.focus({ preventScroll: true })
  }

  if (outline.length === 0) return null
  const topLevel = Math.min(...outline.map(({ level }) => level))
  return (
    <nav
      aria-label={DOCUMENT_COPY.onThisPage}
      className="sticky top-14 @3xl:block hidden max-h-[calc(100vh-8rem)] w-48 shrink-0 overflow-y-auto contain-content"
    >
      <p className="mb-1 px-2 text-muted type-label">{DOCUMENT_COPY.onThisPage}</p>
      <ul>
        {outline.map(({ position, text, level }) => (
          <li key={position}>
            <button
              type="button"
              dir="auto"
              onClick={() => scrollTo(position)}
              className={cx(
                'block min-h-7 w-full rounded-control px-2 py-1 wrap-anywhere text-start text-secondary -outline-offset-2 transition-colors duration-80 hover:bg-hover hover:text-primary any-pointer-coarse:min-h-11',
                level > topLevel && 'ps-5',
              )}
            >
              {text}
            </button>
          </li>
        ))}
      </ul>
    </nav>
  )
}

function readOutline(body: HTMLElement): Outline {
  return [...body.querySelectorAll(HEADINGS)]
    .map(({ textContent, tagName }, position) => ({ position, text: textContent.trim(), level: Number(tagName[1]) }))
    .filter(({ text }) => text !== '')
}

function sameOutline(one: Outline, other: Outline): boolean {
  return (
    one.length === other.length &&
    one.every(({ position, text, level }, at) => {
      const twin = other[at]
      return twin?.position === position && twin.text === text && twin.level === level
    })
  )
}
