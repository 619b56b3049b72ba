import { type RefObject, useLayoutEffect, useRef } from 'react'
import { Button } from '../../shared/controls/button'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { keyboardStillIn } from '../../shared/overlays/restore-focus'
import { BACK_WORDS, type BackTo } from './call-page-copy'

type BackToCallsProps = {
  readonly backTo: BackTo
  readonly onBack: () => void
  /** The page's own mark: set once a back button of it has had the focus. */
  readonly focusClaimed: RefObject<boolean>
}

/** Takes the focus when the page opens, and later only from what left the page with the view that held it. */
export function BackToCalls({ backTo, onBack, focusClaimed }: BackToCallsProps) {
  const button = useRef<HTMLButtonElement>(null)
  useLayoutEffect(() => {
    if (!focusClaimed.current || keyboardStillIn()) button.current?.focus()
    focusClaimed.current = true
  }, [focusClaimed])

  const { word, label } = BACK_WORDS[backTo]
  return (
    <div className="-ml-3 flex h-7 items-center">
      <Button ref={button} variant="quiet" size="bar" aria-label={label} onClick={onBack}>
        <CallsMockIcon name="back" className="size-4" />
        {word}
      </Button>
    </div>
  )
}
