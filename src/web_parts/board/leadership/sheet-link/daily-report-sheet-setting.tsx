/*
 * Shows which sheet the daily revenue board is compared with, and lets those who are allowed link,
 * change or remove it. One state switches between a line with buttons and the form. A new link is
 * saved through the form, and a removal through `save(null)`.
 */
import { useState } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { DAILY_REPORT_SHEET_COPY, DAILY_REPORT_SHEET_LINK_COPY } from './sheet-link-copy'
import { SheetLinkForm } from './sheet-link-form'
import { usePodEconomicsSheetLink } from './use-pod-economics-sheet-link'

const COPY = DAILY_REPORT_SHEET_COPY

type DailyReportSheetSettingProps = {
  readonly sheetId: string | null
  /** The payload that the board shows. */
  readonly drawn: unknown
}

/** Names the sheet that the daily revenue board is compared with. Who may change the board can link another one. */
export function DailyReportSheetSetting({ sheetId, drawn }: DailyReportSheetSettingProps) {
  const { allowed, refusal, saving, reading, error, save } = usePodEconomicsSheetLink(drawn, 'daily-revenue')
  // `unused` and `closed` draw the same line, but only `closed` gives its button the focus. The
  // board therefore doesn't grab the focus when it first appears.
  const [form, setForm] = useState<'unused' | 'open' | 'closed'>('unused')
  const comparedWith = sheetId !== null && <ComparedWith sheetId={sheetId} />
  // Comes before the form, so an open form gives way as soon as changes aren't allowed. Without a
  // sheet this returns `false`, which draws nothing.
  if (!allowed || refusal) return comparedWith && <p>{comparedWith}</p>
  // The two keys make React build the line and the form anew. Without them the second child, a
  // button in both, would be kept, and `autoFocus` works only when an element is mounted.
  if (form === 'open') {
    return (
      <div key="form" className="grid justify-items-start gap-2">
        <SheetLinkForm
          variant={sheetId === null ? 'first' : 'different'}
          drawn={drawn}
          copy={DAILY_REPORT_SHEET_LINK_COPY}
          toLink={dailyReportSheetLink}
          target="daily-revenue"
          autoFocus
          onSaved={() => setForm('closed')}
        />
        <FoundationButton size="sm" onClick={() => setForm('closed')}>
          {COPY.cancel}
        </FoundationButton>
      </div>
    )
  }
  // The remove button stays busy while reading too, though its text changes only while saving.
  const busy = saving || reading
  return (
    <div key="line" className="flex flex-wrap items-center gap-2">
      {comparedWith && <span>{comparedWith}</span>}
      <FoundationButton
        size="sm"
        tone={sheetId === null ? 'primary' : 'neutral'}
        autoFocus={form === 'closed'} // The form that closed had the focus.
        onClick={() => setForm('open')}
      >
        {sheetId === null ? COPY.set : COPY.change}
      </FoundationButton>
      {sheetId !== null && (
        <FoundationButton size="sm" busy={busy} onClick={() => void save(null)}>
          {saving ? COPY.clearing : COPY.clear}
        </FoundationButton>
      )}
      {error && (
        <p role="alert" className="text-destructive type-caption">
          {error}
        </p>
      )}
    </div>
  )
}

function ComparedWith({ sheetId }: { readonly sheetId: string }) {
  return (
    <>
      {COPY.comparedWith}{' '}
      <a
        href={dailyReportSheetUrl(sheetId)}
        target="_blank"
        rel="noreferrer noopener"
        className="text-accent underline underline-offset-2 hover:text-primary"
      >
        {COPY.sheet}
      </a>
    </>
  )
}

function dailyReportSheetLink(typed: string): string {
  return typed.trim()
}

/**
 * Encoding keeps the id within one part of the path: `a/b` becomes `a%2Fb`.
 */
function dailyReportSheetUrl(sheetId: string): string {
  return `https://docs.google.com/spreadsheets/d/${encodeURIComponent(sheetId)}/edit`
}
