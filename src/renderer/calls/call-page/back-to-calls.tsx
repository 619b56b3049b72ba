import { type RefObject, useLayoutEffect, useRef } from 'react'
import { Button } from '../../shared/controls/button'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { BACK_WORDS, type BackTo } from './call-page-copy'

type BackToCallsProps = {
  readonly backTo: BackTo
  readonly onBack: () => void
  /** Set once one of this page's back buttons has had focus. */
  readonly focusClaimed: RefObject<boolean>
}

/** Takes focus when the page opens. Later it does so only if the focused element was unmounted. */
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
