import { AuthShell } from './account/auth-shell'
import { SCREEN_COPY, Screen } from './frame/screen'
import { UpdateCard } from './frame/update-card'
import { ErrorBoundary } from './shared/layout/error-boundary'

/** The main window. */
export function App() {
  return (
    <ErrorBoundary fallback={() => <AuthShell {...SCREEN_COPY.error} />}>
      <Screen />
      <UpdateCard />
    </ErrorBoundary>
  )
}
