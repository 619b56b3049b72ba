import type { ReactNode } from 'react'
import { VemraLogo } from '../shared/icons/vemra-logo'
import { TopDragRow } from '../shared/layout/top-drag-row'

/** The main window's layout while nobody is signed in: one centred card. */
export function AuthShell({ title, subtitle, children }: { title: string; subtitle?: string; children?: ReactNode }) {
  return (
    <main className="relative h-dvh bg-side">
      <div className="absolute inset-x-0">
        <TopDragRow />
      </div>
      <div className="relative flex h-full overflow-y-auto p-4">
        <div className="m-auto grid w-full max-w-96 gap-6 rounded-dialog border border-border bg-surface p-8 [app-region:no-drag]">
          <header className="grid justify-items-center gap-1 text-center">
            <VemraLogo size="md" />
            <h1 className="mt-5 type-page">{title}</h1>
            {subtitle && <p className="text-balance text-secondary">{subtitle}</p>}
          </header>
          {children}
        </div>
      </div>
    </main>
  )
}
