/*
 * Small presentational pieces shared by the document's views: a boxed message with actions, a note
 * above the body, and placeholders for what is still loading. They hold no state. Each placeholder
 * pairs grey shapes with a status label, so that loading is put into words as well as drawn.
 */
import type { ReactNode } from 'react'
import { Bone, SkeletonStatus } from '../../../shared/states/skeleton'
import { DOCUMENT_COPY } from '../document-copy'

type ReaderMessageProps = { title: string; text?: string; alert?: boolean; children?: ReactNode }

/** Stands where a file or a pane can't be shown. The children are its actions. */
export function ReaderMessage({ title, text, alert = false, children }: ReaderMessageProps) {
  // The alert role covers only the title and text, so the buttons aren't part of the announcement.
  // The row for actions is left out when there are no children, which avoids an empty gap.
  return (
    <div className="grid shrink-0 justify-items-center gap-4 rounded-card border border-border bg-surface px-6 py-16 text-center">
      <div role={alert ? 'alert' : undefined} className="grid max-w-96 gap-1">
        <p className="type-heading">{title}</p>
        {text && <p className="text-muted">{text}</p>}
      </div>
      {children && <div className="flex flex-wrap justify-center gap-2">{children}</div>}
    </div>
  )
}

/** A remark above a document's body. */
export function ReaderNote({ role = 'note', children }: { role?: 'note' | 'status' | 'alert'; children: ReactNode }) {
  // 'status' is announced when the reader is idle, 'alert' at once, and the default 'note' isn't a
  // live region.
  return (
    <p role={role} className="mb-6 max-w-3xl rounded-card bg-subtle px-4 py-3 text-secondary">
      {children}
    </p>
  )
}

export function ViewerSkeleton({ label }: { label: string }) {
  return (
    <>
      <SkeletonStatus>{label}</SkeletonStatus>
      <Bone className="h-64 w-full" />
    </>
  )
}

export function TextSkeleton({ label }: { label: string }) {
  return (
    <div className="grid w-full max-w-3xl gap-3 pt-1">
      <SkeletonStatus>{label}</SkeletonStatus>
      <Bone className="h-4 w-full" />
      <Bone className="h-4 w-5/6" />
      <Bone className="h-4 w-2/3" />
    </div>
  )
}

/**
 * Has its label built in, so it can be given as a fallback without any props.
 */
export const EditorSkeleton = () => <TextSkeleton label={DOCUMENT_COPY.editorLoading} />

export function PaneSkeleton() {
  return (
    <div className="grid w-full gap-3">
      <SkeletonStatus>{DOCUMENT_COPY.paneLoading}</SkeletonStatus>
      <Bone className="h-16 w-full" />
      <Bone className="h-16 w-full" />
      <Bone className="h-16 w-2/3" />
    </div>
  )
}
