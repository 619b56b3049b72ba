import { CallIcon } from '../icons/call-icon'
import { KEPT_TEXT_COPY } from './kept-text-copy'

const COPY = KEPT_TEXT_COPY.notice

/** The person's version behind a disclosure, and the warning before it is deleted. For a `NoticeBox`'s controls. */
export function UnsavedVersion({ text, isBeingDeleted }: { text: string; isBeingDeleted: boolean }) {
  return (
    <>
      <details className="group w-full min-w-0">
        <summary className="flex w-fit items-center gap-1 rounded-tick text-primary">
          <CallIcon name="chevronRight" className="size-3.5 group-open:rotate-90" />
          {COPY.showMine}
        </summary>
        <pre
          // biome-ignore lint/a11y/noNoninteractiveTabindex: focusable so that it can be scrolled by keyboard.
          tabIndex={0}
          className="mt-2 max-h-[min(10rem,13vh)] overflow-y-auto whitespace-pre-wrap rounded-control border border-border bg-surface p-3 font-sans text-primary wrap-anywhere"
        >
          {text}
        </pre>
      </details>
      <p role="status" className="w-full text-primary empty:sr-only">
        {isBeingDeleted && COPY.sure}
      </p>
    </>
  )
}
