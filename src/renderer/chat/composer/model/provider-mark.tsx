import { VemraMark } from '../../../shared/icons/vemra-logo'
import { SMART_ROUTING } from './model-sections'

/** The app ships no provider's logo. Each provider gets one of these plain shapes, always the same one. */
const SHAPES = [
  'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zm0 5a4 4 0 1 1 0 8 4 4 0 0 1 0-8z',
  'M12 2l10 10-10 10L2 12zm0 6l-4 4 4 4 4-4z',
  'M3 3h8v8H3zm10 10h8v8h-8z',
  'M4 4h16v16H4zm5 5v6h6V9z',
  'M12 2l8.7 5v10L12 22l-8.7-5V7zm0 6l-3.5 2v4l3.5 2 3.5-2v-4z',
  'M12 2l2.8 7.2L22 12l-7.2 2.8L12 22l-2.8-7.2L2 12l7.2-2.8z',
  'M9 3h6v6h6v6h-6v6H9v-6H3V9h6z',
]

/** Without a provider it is an empty space of the same size. */
export function ProviderMark({ provider }: { readonly provider: string | null }) {
  return (
    <span aria-hidden className="grid size-4 shrink-0 place-items-center">
      {provider === SMART_ROUTING && <VemraMark small />}
      {provider !== SMART_ROUTING && provider !== null && (
        <svg viewBox="-2 -2 28 28" aria-hidden="true" className="size-4">
          <path fill="currentColor" fillRule="evenodd" d={providerMarkPaths(provider)} />
        </svg>
      )}
    </span>
  )
}

function providerMarkPaths(provider: string) {
  const hash = [...provider].reduce((total, letter) => (total * 31 + letter.charCodeAt(0)) % SHAPES.length, 0)
  return SHAPES[hash]
}
