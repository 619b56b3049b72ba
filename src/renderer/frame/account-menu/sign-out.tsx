import { createContext, type ReactNode, useContext, useState } from 'react'
import { SignOutDialog } from './sign-out-dialog'

const SignOutContext = createContext<{ readonly request: () => void } | null>(null)

/** `request` opens the sign-out confirmation. Null outside the provider. */
export const useSignOut = () => useContext(SignOutContext)

export function SignOutProvider({ recording, children }: { recording: boolean; children: ReactNode }) {
  const [open, setOpen] = useState(false)
  return (
    <SignOutContext value={{ request: () => setOpen(true) }}>
      {children}
      <SignOutDialog open={open} recording={recording} onClose={() => setOpen(false)} />
    </SignOutContext>
  )
}
