import type { ReactNode } from 'react'

/** One component in a gallery section, with its states side by side. */
export function Specimen({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="grid min-w-0 grid-cols-1 content-start gap-3">
      <h3 className="type-caption text-muted">{title}</h3>
      <div className="flex flex-wrap items-center gap-3">{children}</div>
    </section>
  )
}
