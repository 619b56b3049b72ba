/*
 * Draws the call page's icons by name through `StripIcon`. Its table reuses common icons where it
 * can, partly under shorter names: `down` is the common `chevronDown`. Renaming a key in the
 * common table therefore breaks the lookup here.
 */
import {
  ArrowDownToLine,
  ChevronLeft,
  Maximize,
  Maximize2,
  MessageSquare,
  Mic,
  Minimize2,
  Minus,
  Play,
  Plus,
  User,
  Volume1,
} from 'lucide-react'
import { PATHS as CALL_PATHS } from './call-icon'
import { CutPage, CutPageOff, RecordCircle } from './custom-icons'
import { StripIcon } from './strip-icon'

export const PATHS = {
  note: CutPage,
  notesOff: CutPageOff,
  import: ArrowDownToLine,
  check: CALL_PATHS.check,
  scale: CALL_PATHS.scale,
  laptop: CALL_PATHS.laptop,
  video: CALL_PATHS.video,
  play: Play,
  max: Maximize2,
  restore: Minimize2,
  minus: Minus,
  person: User,
  down: CALL_PATHS.chevronDown,
  rec: RecordCircle,
  mic: Mic,
  plus: Plus,
  back: ChevronLeft,
  volume: Volume1,
  fullScreen: Maximize,
  search: CALL_PATHS.search,
  chat: MessageSquare,
  share: CALL_PATHS.share,
  more: CALL_PATHS.more,
}
export type CallsMockIconName = keyof typeof PATHS

/** The icons of the call page. They don't shrink in a tight row. */
export function CallsMockIcon({ name, className = '' }: { name: CallsMockIconName; className?: string }) {
  // The empty default for `className` matters, since an undefined one would end up as the word
  // "undefined" in the class list.
  return <StripIcon icon={PATHS[name]} data-icon={name} className={`shrink-0 ${className}`} />
}
