import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { afterEach, test } from 'vitest'
import { eventually, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()
const { control } = platform
afterEach(() => control.reset())

/** Every connection is taken, and nothing is ever said on it. */
const fallSilent = () => control.addFault({ answer: { kind: 'hang' }, times: 'always' })

test('a network that says nothing: no window waits for it, all come back by themselves, and a sign-out is one', async () => {
  const computer = await newComputer({ COMPANY_APP_READ_TIMEOUT_MS: '5000' })
  const { home } = computer
  computer.start()
  await computer.signIn(ada)
  const notes = await computer.openApp('Field Notes', ada)
  await notes.fill('Note', 'Written before the silence')

  await fallSilent()
  await notes.press('Visits')
  await notes.shows('You’re offline')
  await control.reset()
  await notes.shows('Birchwood Deli')

  await fallSilent()
  await computer.quit(notes)
  computer.start()
  await eventually(() => home.attributes('data-app-name')).toEqual(['Field Notes'])
  await home.shows(ada.email)
  await eventually(() => notes.texts('#current')).toEqual(['Field Notes'])
  await notes.shows('You’re offline')
  await home.shows('Apps couldn’t be checked.')

  await control.reset()
  await notes.showsAppTo(ada)
  await eventually(() => notes.texts('textarea')).toEqual(['Written before the silence'])
  await eventually(() => home.attributes('data-app-name')).toContain('Order Desk')
  await eventually(() => computer.titles()).toEqual(['Field Notes', HOME])

  await fallSilent()
  await computer.confirm('Sign out of My Orvek?', () => notes.chooseInFileMenu('Sign Out…'))
  for (const window of [home, notes]) await window.shows('You signed out')
  await computer.quit(notes)
  await eventually(() => computer.filesNaming('Written before the silence')).toEqual([])
})

test('a built page in the silence: open or only now opened, it shows what it last read and says so, until it is over', async () => {
  const computer = await newComputer({ COMPANY_APP_READ_TIMEOUT_MS: '5000' })
  computer.start()
  await computer.signIn(ada)
  const portal = await computer.openApp('Harbor Portal', ada)
  const showsBills = async ({ marked }: { marked: boolean }) => {
    await eventually(async () => ({
      owes: (await portal.texts('[data-portal-owed]')).join().includes('Winter storage'),
      marked: (await portal.attributes('data-built-offline')).length > 0,
    })).toEqual({ owes: true, marked })
  }
  await portal.chooseInFileMenu('Open Compiled Version')
  await showsBills({ marked: false })
  await eventually(() => computer.filesNaming('Winter storage')).not.toEqual([])

  await fallSilent()
  await portal.press('Go to Your boat')
  await showsBills({ marked: true })
  await control.reset()
  await showsBills({ marked: false })

  await fallSilent()
  await computer.quit(portal)
  computer.start()
  await showsBills({ marked: true })
  await control.reset()
  await showsBills({ marked: false })
})
