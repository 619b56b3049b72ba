import { type MouseEvent, useState } from 'react'

/** The one open menu among several buttons. Spread `triggerProps` onto each button, and `card` onto the open menu. */
export function useOpenMenu<Name extends string>() {
  const [open, setOpen] = useState<{ readonly name: Name; readonly anchor: HTMLElement } | null>(null)
  const close = () => setOpen(null)
  return {
    name: open?.name ?? null,
    card: open && { anchor: open.anchor, onClose: close },
    close,
    triggerProps: (name: Name) =>
      ({
        'aria-haspopup': 'dialog',
        'aria-expanded': open?.name === name,
        onClick: ({ currentTarget: anchor }: MouseEvent<HTMLElement>) =>
          setOpen(open?.name === name ? null : { name, anchor }),
      }) as const,
  }
}
