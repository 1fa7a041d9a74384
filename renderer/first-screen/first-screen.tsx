import { useEffect, useRef } from 'react'
import { KitSpinner } from '../pieces/spinner'
import { AddAppScreen } from './add-app-screen'
import { FirstAppScreen } from './first-app-screen'
import { HomeScreen } from './home/home-screen'
import { type FirstScreenStore, useFirstScreenState } from './store'
import { WelcomeScreen } from './welcome-screen'

export function FirstScreen({ store }: { store: FirstScreenStore }) {
  const { bridge } = store
  const state = useFirstScreenState(store)
  const adding = state?.mode === 'add'
  useEffect(() => {
    document.title = adding ? 'Add App' : 'My Orvek'
  }, [adding])

  useKeyboardOnFirstApp(state?.signedIn && !adding)

  if (!state) {
    return (
      <main aria-busy className="window-drag grid h-full place-items-center">
        <span className="appear-late">
          <KitSpinner size="xl" label="Loading" />
        </span>
      </main>
    )
  }
  if (adding) return <AddAppScreen bridge={bridge} canGoBack={state.canSignIn} />
  if (!state.signedIn) return <WelcomeScreen store={store} state={state} />
  if (state.apps.length > 0 || !state.canBuild || state.problem) return <HomeScreen store={store} state={state} />
  return <FirstAppScreen bridge={bridge} state={state} />
}

/** The sign-in and Add App take the keyboard away with their forms. */
function useKeyboardOnFirstApp(atHome: boolean | undefined): void {
  const before = useRef(atHome)
  useEffect(() => {
    const hasComeHome = atHome && before.current === false
    before.current = atHome
    if (!hasComeHome || document.activeElement !== document.body) return
    document.querySelector<HTMLElement>('[data-app-card]')?.focus()
  }, [atHome])
}
