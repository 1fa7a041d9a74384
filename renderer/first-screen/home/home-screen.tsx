import type { FirstScreenState } from '@quendal/bridges/contract'
import { KitButton } from '../../kit/button'
import { KitText } from '../../kit/text'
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

  /** Returns false while the problem is still there, which the button then shows. */
  async function readAgain(): Promise<boolean> {
    await store.read()
    return !store.state()?.problem
  }
  const retry = problem?.retry && (
    <KitButton data-action="retry-list" size="sm" onClick={readAgain}>
      Try Again
    </KitButton>
  )

  return (
    <div data-screen="home" className="h-full overflow-y-auto bg-content">
      <HomeBand bridge={bridge} email={state.email} canBuild={state.canBuild} />
      <main className="flex flex-col gap-4 px-5.5 pt-5 pb-8">
        {problem && <ProblemBanner problem={problem} actions={retry} className="mx-1.5" />}
        {apps.length === 0 && <StartersSection bridge={bridge} starters={starters} />}
        {apps.length === 0 && starters.length === 0 && !problem && <NoApps />}
        {homeSections(apps, state.lastCompany).map(({ title, company, logo, abbreviation, apps }) => (
          <StartPageSection
            key={company === undefined ? title : `company:${company}`}
            title={title}
            data-company={company}
            mark={
              company && <CompanyMark name={company} logoUrl={logo} abbreviation={abbreviation} size="md" aria-hidden />
            }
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
      </main>
    </div>
  )
}

function NoApps() {
  return (
    <div className="flex flex-col items-center gap-1 py-24 text-center">
      <KitText as="h2" variant="title-3">
        No apps yet
      </KitText>
      <KitText as="p" tone="secondary">
        Apps shared with you appear here.
      </KitText>
    </div>
  )
}
