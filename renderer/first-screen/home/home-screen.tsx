import type { FirstScreenState, HomeApp, ProblemLine } from '@quendal/bridges/contract'
import { type FocusEvent, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { KitButton } from '../../pieces/button'
import { WaitingStatus } from '../../pieces/spinner'
import { KitText } from '../../pieces/text'
import { ProblemBanner } from '../../problem-banner'
import type { FirstScreenStore } from '../store'
import { AppTile } from './app-tile'
import { CompanyMark } from './company-mark'
import { HomeBand } from './home-band'
import { homeSections, tileTitle } from './sections'
import { StartPageSection } from './start-page-section'
import { StartersSection } from './starters-section'

export function HomeScreen({ store, state }: { store: FirstScreenStore; state: FirstScreenState }) {
  const { bridge } = store
  const { apps, starters, problem } = state
  const followKeyboard = useKeyboardOnMadeApp(apps)
  const firstCompany = useWhenComingForward(state.lastCompany)

  /** Returns false while the problem is still there, which the button then shows. */
  async function readAgain(): Promise<boolean> {
    await store.read()
    return !store.state()?.problem
  }
  const hasApps = apps.length > 0
  // The apps that are installed here would else look like all there are.
  const isListAwaited = !problem && apps.some(({ unlisted }) => unlisted)
  const retry = problem?.retry && (
    <KitButton data-action="retry-list" size="sm" onClick={readAgain}>
      Try Again
    </KitButton>
  )

  return (
    <div data-screen="home" className="@container h-full overflow-y-auto bg-content">
      <HomeBand bridge={bridge} email={state.email} canBuild={state.canBuild} />
      <main className="flex flex-col gap-4 px-5.5 pt-5 pb-8" onFocus={followKeyboard}>
        {problem && <ListProblem key={problem.id} problem={problem} retry={retry} hasApps={hasApps} />}
        {!hasApps && <StartersSection bridge={bridge} starters={starters} />}
        {!hasApps && starters.length === 0 && !problem && (
          <Words title="No apps yet" line="Apps shared with you appear here." />
        )}
        {homeSections(apps, firstCompany).map(({ title, company, apps, logo: logoUrl, ...mark }) => (
          <StartPageSection
            key={company === undefined ? title : `company:${company}`}
            title={title}
            data-company={company}
            mark={company && <CompanyMark name={company} {...{ logoUrl, ...mark }} size="md" aria-hidden />}
          >
            {apps.map((app) => (
              <AppTile
                key={app.id}
                bridge={bridge}
                app={app}
                title={company === undefined ? app.name : tileTitle(app)}
                offersDocking={state.canKeepInDock}
              />
            ))}
          </StartPageSection>
        ))}
        {isListAwaited && <WaitingStatus label="Checking for more apps…" className="appear-late px-1.5" />}
      </main>
    </div>
  )
}

/**
 * Keeps the earlier value until the window comes forward with the pointer elsewhere. Tiles that changed places in front
 * of somebody's eyes would be pressed by mistake.
 */
function useWhenComingForward<Value>(value: Value): Value {
  const [taken, setTaken] = useState(value)
  const takeLatest = useEffectEvent(() => {
    if (document.querySelector('main:hover')) return
    setTaken(value)
  })
  useEffect(() => {
    const take = () => takeLatest()
    window.addEventListener('focus', take)
    return () => window.removeEventListener('focus', take)
  }, [])
  return taken
}

/**
 * A suggestion that is opened becomes an app, whose tile is a new one in another section. The keyboard goes along, so
 * that it has its place when the person comes back to the home.
 */
function useKeyboardOnMadeApp(apps: readonly HomeApp[]): (event: FocusEvent<HTMLElement>) => void {
  const last = useRef<{ tile: HTMLElement; suggestion: HomeApp; before: readonly HomeApp[] }>(null)

  useLayoutEffect(() => {
    if (!last.current || last.current.tile.isConnected || document.activeElement !== document.body) return
    const { suggestion, before } = last.current
    const made = apps.find(
      ({ id, name, company }) =>
        name === suggestion.name && company === suggestion.company && before.every((app) => app.id !== id),
    )
    if (made) document.querySelector<HTMLElement>(`[data-app-card="${CSS.escape(made.id)}"]`)?.focus()
  }, [apps])

  return ({ target }) => {
    const suggestion = apps.find(({ id, suggestion }) => suggestion !== undefined && id === target.dataset.appCard)
    last.current = suggestion ? { tile: target, suggestion, before: apps } : null
  }
}

interface ListProblemProps {
  problem: ProblemLine
  retry: ReactNode
  hasApps: boolean
}

/** Where there is no app to show, the words outlast the banner: an empty page would say nothing at all. */
function ListProblem({ problem, retry, hasApps }: ListProblemProps) {
  const [dismissed, setDismissed] = useState(false)
  if (!dismissed) {
    const dismiss = () => setDismissed(true)
    return <ProblemBanner problem={problem} actions={retry} className="mx-1.5" onDismiss={dismiss} />
  }
  return hasApps ? null : <Words title={problem.line}>{retry}</Words>
}

function Words({ title, line, children }: { title: string; line?: string; children?: ReactNode }) {
  return (
    <div className="flex flex-col items-center gap-1 py-24 text-center">
      <KitText as="h2" variant="title-3">
        {title}
      </KitText>
      {line && (
        <KitText as="p" tone="secondary">
          {line}
        </KitText>
      )}
      {children && <div className="pt-2">{children}</div>}
    </div>
  )
}
