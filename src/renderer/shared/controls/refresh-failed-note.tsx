import { Button } from './button'

const TRY_AGAIN = 'Try again'

/** Above what is still shown from before, when its newer self didn't come. */
export function RefreshFailedNote({ text, onRetry }: { text: string; onRetry: () => void }) {
  return (
    <div role="status" className="flex flex-wrap items-center gap-x-3 gap-y-1 text-secondary">
      {text}
      <Button variant="secondary" size="small" onClick={onRetry}>
        {TRY_AGAIN}
      </Button>
    </div>
  )
}
