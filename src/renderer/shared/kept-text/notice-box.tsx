import { CircleAlert } from 'lucide-react'
import type { ReactNode, Ref } from 'react'

type Props = {
  readonly title: string
  readonly text: string
  readonly controls?: ReactNode
  readonly ref?: Ref<HTMLDivElement>
}

/** One notice about unsaved text. It has more controls than `Notice` has room for, so they stand below the words. */
export function NoticeBox({ title, text, controls, ref = passFocusToText }: Props) {
  return (
    <div ref={ref} className="flex w-full gap-3 rounded-card px-4 py-3 tone-amber">
      <CircleAlert aria-hidden strokeWidth={1.5} className="mt-0.5 size-4 shrink-0" />
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-2 text-secondary">
        <div role="alert" className="wrap-anywhere">
          <p className="text-primary type-strong">{title}</p>
          <p>{text}</p>
        </div>
        {controls && <div className="flex flex-wrap items-center gap-2">{controls}</div>}
      </div>
    </div>
  )
}

/** A press on one of its buttons can remove the box. The focus then goes to the editor below. */
function passFocusToText(box: HTMLElement | null) {
  return () => {
    const page = box?.closest('[data-unsaved-brief]')?.parentElement
    const text = box?.contains(document.activeElement) && page?.querySelector<HTMLElement>('.ProseMirror')
    if (text) queueMicrotask(() => text.focus({ preventScroll: true }))
  }
}
