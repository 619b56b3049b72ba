import { Screen } from './frame/screen'

/** The main window. */
export const App = () => <Screen />
