import { A2uiPrintUnsupported } from '../charts/card/card-notes'

type A2uiDailyRevenueBoardProps = { readonly title: string; readonly data: unknown }

// Not built yet.
export function A2uiDailyRevenueBoard({ title }: A2uiDailyRevenueBoardProps) {
  return <A2uiPrintUnsupported title={title} />
}
