/*
 * Keeps the common icons in one table and draws one by name through `StripIcon`. The tables for
 * the call page and the knowledge base take some entries from `PATHS`, so replacing an icon here
 * changes it there too.
 */
import {
  AudioLines,
  Check,
  ChevronDown,
  ChevronRight,
  ChevronsUpDown,
  CircleExclamationPoint,
  Copy,
  Ellipsis,
  ExternalLink,
  Info,
  LaptopMinimal,
  LayoutGrid,
  Link,
  LogOut,
  NotebookPen,
  PhoneCall,
  Rows3,
  Scale,
  Search,
  Settings,
  Share,
  SquareCheck,
  TriangleExclamationPoint,
  User,
  Video,
  X,
} from 'lucide-react'
import { FourPointedStar } from './custom-icons'
import { StripIcon } from './strip-icon'

export const PATHS = {
  audioLines: AudioLines,
  check: Check,
  chevronDown: ChevronDown,
  chevronRight: ChevronRight,
  chevronUpDown: ChevronsUpDown,
  circleAlert: CircleExclamationPoint,
  copy: Copy,
  externalLink: ExternalLink,
  info: Info,
  laptop: LaptopMinimal,
  layoutGrid: LayoutGrid,
  layoutRows: Rows3,
  link: Link,
  logOut: LogOut,
  more: Ellipsis,
  notebookPen: NotebookPen,
  phoneCall: PhoneCall,
  scale: Scale,
  search: Search,
  settings: Settings,
  share: Share,
  sparkle: FourPointedStar,
  squareCheck: SquareCheck,
  triangleAlert: TriangleExclamationPoint,
  user: User,
  video: Video,
  x: X,
}
export type CallIconName = keyof typeof PATHS

/** The common icons. The caller's classes give the size. */
export function CallIcon({ name, className }: { name: CallIconName; className?: string }) {
  // A name that isn't in the table at run time gives undefined, and `StripIcon` then draws an
  // empty icon that still carries the name. Without a class, its default size of 18 applies.
  return <StripIcon icon={PATHS[name]} data-icon={name} className={className} />
}
