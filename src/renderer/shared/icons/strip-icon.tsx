import { createLucideIcon, type LucideIcon, type LucideProps } from 'lucide-react'

const Empty = createLucideIcon('empty', [])

type Props = LucideProps & {
  /** Undefined, for an unknown name, renders an empty icon of the same size. */
  readonly icon: LucideIcon | undefined
}

/** The base of every icon: a thin stroke in the text colour, hidden from screen readers. */
export function StripIcon({ icon: Icon = Empty, size = 18, ...rest }: Props) {
  return <Icon size={size} strokeWidth={1.5} {...rest} />
}
