import { useEffect } from 'react'

type Menu = {
  readonly open: boolean
  /** The ids of its list boxes, separated by spaces. */
  readonly controls: string
  readonly activeDescendant: string | undefined
  /** Grows whenever the menu's panel has mounted, since the ids are on the page only from then on. */
  readonly panelMounts: number
}

/** The focus stays in the editor, so its element tells a screen reader about the menu and the active row. */
export function useMenuOwnerAria(owner: HTMLElement | undefined, menu: Menu): void {
  const { open, controls, activeDescendant = '', panelMounts } = menu
  // biome-ignore lint/correctness/useExhaustiveDependencies: `panelMounts` stands for the elements that are looked up.
  useEffect(() => {
    if (!owner || !open) return
    const attributes = Object.entries({
      'aria-controls': controls.split(' '),
      'aria-activedescendant': [activeDescendant],
    })
    for (const [name, ids] of attributes) {
      const present = ids.filter((id) => id !== '' && owner.ownerDocument.getElementById(id))
      if (present.length > 0) owner.setAttribute(name, present.join(' '))
    }
    return () => {
      for (const [name] of attributes) owner.removeAttribute(name)
    }
  }, [owner, open, controls, activeDescendant, panelMounts])
}
