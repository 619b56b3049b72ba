/*
 * Keeps one sign-out dialog for everything inside it; request, from the context, only opens that
 * dialog, and signing out waits for the press there.
 */
import { type ReactNode, useState } from 'react'
import { SignOutContext } from '../../shared/use-sign-out'
import { SignOutDialog } from './sign-out-dialog'

export function SignOutProvider({ recording, children }: { recording: boolean; children: ReactNode }) {
  const [open, setOpen] = useState(false)
  return (
    <SignOutContext value={{ request: () => setOpen(true) }}>
      {children}
      <SignOutDialog open={open} recording={recording} onClose={() => setOpen(false)} />
    </SignOutContext>
  )
}
