/*
 * Maps the chat's own icon names to Lucide drawings and renders them through `StripIcon`. Callers
 * name what a button does and not which drawing it has, so a drawing can be swapped in the one
 * table without touching them.
 */
import {
  ArrowLeft,
  ArrowRight,
  Check,
  ChevronDown,
  ChevronLeft,
  ChevronRight,
  Copy,
  Ellipsis,
  Folder,
  FolderPlus,
  Globe,
  History,
  Mail,
  MailOpen,
  Maximize2,
  MessageSquare,
  Minus,
  PanelRight,
  Pencil,
  Pin,
  PinOff,
  Plus,
  RotateCw,
  SquarePen,
  Trash2,
  UserPlus,
  X,
} from 'lucide-react'
import { cx } from '../../shared/cx'
import { StripIcon } from '../../shared/icons/strip-icon'

const ICONS = {
  back: ChevronLeft,
  bubble: MessageSquare,
  check: Check,
  chevronDown: ChevronDown,
  chevronRight: ChevronRight,
  close: X,
  copy: Copy,
  delete: Trash2,
  expand: Maximize2,
  folder: Folder,
  globe: Globe,
  history: History,
  markRead: MailOpen,
  markUnread: Mail,
  minimise: Minus,
  more: Ellipsis,
  moveLeft: ArrowLeft,
  moveRight: ArrowRight,
  newChat: SquarePen,
  newSection: FolderPlus,
  panel: PanelRight,
  pin: Pin,
  plus: Plus,
  rename: Pencil,
  retry: RotateCw,
  unpin: PinOff,
  userPlus: UserPlus,
}

/**
 * Taken from the table's keys, so a new entry there is a valid name at once and a misspelt one
 * fails to compile.
 */
export type ChatIconName = keyof typeof ICONS

type Props = { readonly name: ChatIconName; readonly size?: number; readonly className?: string }

export function ChatIcon({ name, size = 16, className }: Props) {
  return <StripIcon icon={ICONS[name]} size={size} className={cx('shrink-0', className)} />
}
