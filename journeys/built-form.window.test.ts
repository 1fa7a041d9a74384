/*
 * Follows one company app in its compiled form from its first opening to its removal, while the
 * feed of its pages changes. The test publishes bundles with rising sequence numbers, moves the
 * focus to make the window ask, and reads from the page which version is drawn. A bundle with a
 * wrong signature or changed bytes must leave the third version in place, even after a restart
 * without a network.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { test } from 'vitest'
import { newKeys } from '../tools/releasing/keys'
import { eventually, FIRST_PAGES, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const WELCOME = 'Good food from small makers, brought to your kitchen.'
const { platform, feedFolder, publishPages, newComputer } = await prepareJourneys()

test('built form: a company, a signed bundle, two forged ones, the last read offline, and its removal', async () => {
  const computer = await newComputer({ COMPANY_APP_PAGES_RECHECK_MS: '0' })
  const { home } = computer
  computer.start()
  await computer.signIn(ada)
  const company = await computer.openApp('Northwind Home', ada)
  const showsPage = (title: string) => eventually(() => company.texts('main h1')).toEqual([title])
  const drawnFrom = () => company.attributes('data-pages-version')
  /** Every focus of the window asks the feed, unless an earlier ask is still under way. */
  const afterFocus = <Seen>(look: () => Seen) =>
    eventually(async () => {
      // The home comes forward first so that the company's window really gains the focus. Both
      // steps repeat with each look, because an ask under way swallows a focus.
      await home.comeForward()
      await company.comeForward()
      return look()
    })

  await company.chooseInFileMenu('Open Compiled Version')
  await showsPage(WELCOME)
  await eventually(() => company.texts('[data-kpi-tile-name]')).toContain('Enquiries')
  await company.press('Guides')
  await showsPage('Guides')
  await eventually(drawnFrom).toEqual([FIRST_PAGES.version])

  // A page in use is only offered the newer bundle; an untouched one takes it.
  await publishPages({ version: 'second', sequence: 2 })
  await afterFocus(() => company.words()).toContain('This app was updated.')
  await eventually(drawnFrom).toEqual([FIRST_PAGES.version])
  await company.press('Reload')
  await eventually(drawnFrom).toEqual(['second'])
  // Both keep the person's place.
  await showsPage('Guides')
  await publishPages({ version: 'third', sequence: 3 })
  // Nothing has been pressed in the page since its reload, so it counts as untouched and takes the
  // third bundle by itself.
  await afterFocus(drawnFrom).toEqual(['third'])
  await showsPage('Guides')

  // The sequence is higher than the drawn one, so only the foreign keys can be the reason for the
  // refusal.
  await publishPages({ version: 'by-a-stranger', sequence: 4 }, newKeys())
  await afterFocus(() => computer.output).toContain("the manifest's signature does not match")
  // While the platform is offline the window cannot fetch the bundle before its bytes are changed.
  await platform.goOffline()
  const { bundle } = await publishPages({ version: 'changed-on-the-way', sequence: 5 })
  const bytes = readFileSync(join(feedFolder, bundle))
  // This flips the lowest bit of one byte, so 0x41 would become 0x40. The length stays the same,
  // and only a check of the content can notice.
  bytes.writeUInt8(bytes.readUInt8(100) ^ 1, 100)
  writeFileSync(join(feedFolder, bundle), bytes)
  await platform.goOnline()
  await afterFocus(() => computer.output).toMatch(/changed-on-the-way is not the signed one \(.*[0-9a-f]{12}/)
  await eventually(drawnFrom).toEqual(['third'])

  await computer.quit(company)
  await platform.goOffline()
  computer.start()
  // The window comes back without a link, at its first page and no longer at Guides.
  await showsPage(WELCOME)
  await company.shows('Offline. Showing what this app last had')
  await eventually(drawnFrom).toEqual(['third'])
  await platform.goOnline()
  await eventually(() => company.texts('[data-built-offline]')).toEqual([])

  await computer.confirm('Remove Northwind Home?', () => company.chooseInFileMenu('Remove App…'))
  await eventually(() => computer.titles()).toEqual([HOME])
  // After the removal only the error log may still name the app.
  await eventually(() => computer.filesNaming('northwind-home')).toEqual(['data/errors.json'])
})
