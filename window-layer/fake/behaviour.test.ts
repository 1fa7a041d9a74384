import { localTrust } from '@quendal/local-platform/certificates'
import { afterAll, beforeEach, expect, onTestFinished } from 'vitest'
import type { Page } from '../port'
import { createFetch } from '../requests/fetch'
import { describeBehaviour } from '../testing/behaviour'
import { startSite } from '../testing/site'
import type { PageActor, Run, RunOptions } from '../testing/stage'
import { createFakeLayer, type FakeLayer } from '.'

const site = await startSite()
const fetch = createFetch(await localTrust())
beforeEach(() => void site.requests.splice(0))
afterAll(site.stop)

function actorFor(fake: FakeLayer, page: Page): PageActor {
  const controls = fake.page(page)
  const notices: string[] = []
  let typed = ''
  return {
    navigate: (address) => controls.navigate(address),
    async navigateFrame(address) {
      const { markup } = await controls.navigateFrame(address)
      if (markup !== undefined) notices.push(markup)
    },
    frameNotices: async () => notices,
    pushAddress: (address) => controls.pushAddress(address),
    openWindow: (address) => controls.openWindow(address),
    ask: (...args) => controls.ask('ask', ...args),
    heard: async () => controls.seen.sent.map(({ payload }) => payload),
    async fetchOwn(address) {
      const answer = await controls.requestFile(address)
      return 'error' in answer ? 'failed' : [answer.status, answer.text]
    },
    async press(keys) {
      const letter = /(?:^|\+)(.)$/.exec(keys)?.[1] ?? ''
      if (await controls.press(keys)) typed += keys.includes('Shift') ? letter.toUpperCase() : letter
    },
    typed: async () => typed,
    crash: () => controls.crash(),
  }
}

async function start({ dataFolder, args = [], keyring = true }: RunOptions = {}): Promise<Run> {
  const fake = createFakeLayer({
    dataFolder,
    args,
    fetch,
    loads: 'network',
    missingOwnPages: 'fail',
    cipher: keyring ? 'keyring' : 'no-keyring',
    computer: { menuBarHeight: 25 },
  })
  onTestFinished(() => fake.dispose())
  await fake.layer.app.whenReady()
  return {
    layer: fake.layer,
    page: (page) => actorFor(fake, page),
    pressCloseButton: (window) => fake.window(window).close(),
    async answerDialog(how) {
      await expect.poll(() => fake.dialogs).toHaveLength(1)
      const [dialog] = fake.dialogs
      await (how === 'default' ? dialog?.press(dialog.defaultButton ?? 0) : dialog?.close())
    },
    killHost: () => fake.killHost(),
    exitStatus: () => fake.exitStatus,
    opened: () => fake.opened,
  }
}

describeBehaviour({ site: () => site, start })
