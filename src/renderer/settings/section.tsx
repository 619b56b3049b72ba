import { createContext, type ReactNode, useContext, useId, useRef } from 'react'

/** Whether this page's group titles are visible. Screen readers always get them. */
export const TitlesShown = createContext(true)

/** Focuses the enclosing group's heading, or else the page's. Call it before the focused control unmounts. */
export const FocusCard = createContext(() => {})
export const useFocusCard = () => useContext(FocusCard)

type SectionProps = { title: string; titleHidden?: boolean; children: ReactNode }

/** A group of setting rows on one card. */
export function Section({ title, titleHidden = false, children }: SectionProps) {
  const id = useId()
  const headingRef = useRef<HTMLHeadingElement>(null)
  const shown = useContext(TitlesShown) && !titleHidden
  return (
    <section aria-labelledby={id}>
      <h2 ref={headingRef} id={id} tabIndex={-1} className={shown ? 'type-heading mb-3 outline-hidden' : 'sr-only'}>
        {title}
      </h2>
      <div className="rounded-card border border-border bg-surface">
        <FocusCard value={() => headingRef.current?.focus()}>{children}</FocusCard>
      </div>
    </section>
  )
}
