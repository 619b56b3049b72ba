/*
 * Draws lucide icons through `StripIcon`, each at a fixed size.
 */
import { ArrowUp, MessageSquare, Square } from 'lucide-react'
import { StripIcon } from '../icons/strip-icon'

export function ArrowUpIcon() {
  return <StripIcon icon={ArrowUp} size={16} />
}

export function StopIcon() {
  // Lucide draws outlines; the fill makes it solid, in the button's text colour.
  return <StripIcon icon={Square} size={12} fill="currentColor" />
}

export function ChatIcon() {
  return <StripIcon icon={MessageSquare} size={16} className="shrink-0" />
}
