import { type ComponentType, useEffect } from 'react'
import { ScreenHeader } from '../shared/controls/screen-header'
import { forcePseudoStates } from './force-pseudo-states'

/** What a `*.gallery.tsx` file exports. */
type GallerySection = { readonly TITLE: string; readonly Section: ComponentType }

const SECTIONS = import.meta.glob<GallerySection>('../../**/*.gallery.tsx', { eager: true })

/** Components in every state. `#gallery` shows this folder's sections, `#gallery/<text>` those with the text in their path. */
export function Gallery({ filter }: { readonly filter: string }) {
  useEffect(forcePseudoStates, [])
  const sections = Object.entries(SECTIONS).filter(([path]) => (filter ? path.includes(filter) : path.startsWith('./')))
  return (
    <main className="mx-auto max-w-6xl pb-16">
      <ScreenHeader title="Gallery" />
      {sections.map(([path, { TITLE, Section }]) => (
        <section key={path} className="grid grid-cols-1 gap-6 border-divider border-t px-4 py-8 sm:px-8">
          <h2 className="type-title">{TITLE}</h2>
          <Section />
        </section>
      ))}
    </main>
  )
}
