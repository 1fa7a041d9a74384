// What the benchmarks of the whole application start from.
import { DEMO_APPS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { DRAWN_PATH, TIMED_PAGE } from '@quendal/testing/launches'
import { appLink, type prepareJourneys } from '.'

const { orderDesk, fieldNotes, handbook, salesBoard, stockScanner } = DEMO_APPS

/**
 * A computer on which Ada is signed in and has opened five apps, and the application has been quit. From then on the
 * platform answers each app's start address with the timed page, to whoever asks.
 */
export async function computerWithApps({ platform, newComputer }: Awaited<ReturnType<typeof prepareJourneys>>) {
  const { ada } = DEMO_PEOPLE
  const { control, settings } = platform
  const apps = [orderDesk, fieldNotes, handbook, salesBoard, stockScanner].map(({ id, name }) => {
    const path = `/apps/${id}`
    return { name, path, link: appLink(id), address: settings.web + path }
  })

  await control.reset()
  const computer = await newComputer()
  computer.start()
  await computer.signIn(ada)
  await computer.home.shows(ada.email)
  for (const { name, link } of apps) {
    await computer.followLink(link)
    await computer.window(name).showsAppTo(ada)
  }
  await computer.quit(computer.home)

  const answer = { kind: 'status', status: 200, headers: { 'content-type': 'text/html' }, body: TIMED_PAGE } as const
  for (const { path } of apps) await control.addFault({ path, answer, times: 'always' })
  return { computer, apps, reports: () => control.requests({ path: DRAWN_PATH }) }
}
