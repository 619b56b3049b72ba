import type { ReactNode } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { ChatCardWidthProvider } from '../contract/card-surroundings'

interface WidthsProps {
  readonly title: string
  readonly children: ReactNode
}

/** The same cards as narrow as a phone, in a chat, and over the full width. */
export function Widths({ title, children }: WidthsProps) {
  return (
    <Specimen title={title}>
      <div className="grid w-72 gap-3">{children}</div>
      <div className="grid w-105 gap-3">{children}</div>
      <div className="grid w-full gap-3">
        <ChatCardWidthProvider value>{children}</ChatCardWidthProvider>
      </div>
    </Specimen>
  )
}
