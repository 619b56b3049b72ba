import type { ReactNode } from 'react'
import { ErrorBoundary } from '../layout/error-boundary'

type Props = { readonly text: string; readonly children: ReactNode }

/** Others write the text: one that breaks the markdown renderer, such as thousands of nested quotes, shows as it is. */
export function PlainOnError({ text, children }: Props) {
  return (
    <ErrorBoundary
      fallback={() => <p className="whitespace-pre-wrap wrap-anywhere">{text}</p>}
      onError={() => console.warn('markdown.shown_as_text', { length: text.length })}
    >
      {children}
    </ErrorBoundary>
  )
}
