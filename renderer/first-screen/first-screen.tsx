import { useCalm } from '@quendal/kit/presses/use-calm'
import { useEffect, useState } from 'react'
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

  const isAway = adding || state?.signedIn === false
  const [hasBeenAway, setHasBeenAway] = useState(isAway)
  if (isAway && !hasBeenAway) setHasBeenAway(true)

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
  const hasHome = state.apps.length > 0 || !state.canBuild || state.problem
  return (
    <>
      {hasHome ? <HomeScreen store={store} state={state} /> : <FirstAppScreen bridge={bridge} state={state} />}
      {hasBeenAway && <KeyboardOnFirstApp />}
    </>
  )
}

/**
 * The sign-in and Add App take the keyboard away with their forms. The first app gets it after a pause: whoever presses Enter again,
 * because the sign-in takes its time, would open that app, which may be a stranger's.
 */
function KeyboardOnFirstApp() {
  const isCalm = useCalm(true)
  useEffect(() => {
    if (!isCalm || document.activeElement !== document.body) return
    document.querySelector<HTMLElement>('[data-app-card]')?.focus()
  }, [isCalm])
  return null
}
