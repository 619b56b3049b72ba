import { createLucideIcon, type LucideIcon, type LucideProps } from 'lucide-react'

const Empty = createLucideIcon('empty', [])

type Props = LucideProps & {
  /** A name from outside a set has no drawing, and keeps its place empty. */
  readonly icon: LucideIcon | undefined
}

/** The frame of every icon: a thin line in the colour of its text, hidden from screen readers. */
export function StripIcon({ icon: Icon = Empty, size = 18, ...rest }: Props) {
  return <Icon size={size} strokeWidth={1.5} {...rest} />
}
