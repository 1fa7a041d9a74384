import { heardConsole } from '@quendal/kit/testing/console'
import { UNREADABLE_VALUES } from '@quendal/kit/testing/unreadable-values'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { captureRichContentError, reportKindComponentIncident } from './'

beforeEach(freshHost)
afterEach(() => void vi.restoreAllMocks())

const INCIDENT = { kind: 'recipe', errorType: 'render_block_failed', message: 'It threw.' }
const refuse = () => {
  throw new Error('The host is broken.')
}

test('a diagnostic is one line of what it says, however long it is', () => {
  const { error } = heardConsole()
  captureRichContentError({ message: 'No view.', relation: 'kind:recipe', raw: null, hint: '', tries: 2 })
  captureRichContentError({ source: 'content-ir', message: 'a'.repeat(3000) })
  expect(error[0]).toBe('[rich-content:rich-content] No view. (relation=kind:recipe tries=2)')
  expect(error[1]).toBe(`[rich-content:content-ir] ${'a'.repeat(1974)}`)
})

test.for(UNREADABLE_VALUES)('$what can be reported', ({ value }) => {
  const { error } = heardConsole()
  captureRichContentError({ message: 'Odd', value })
  expect(error).toEqual([expect.stringMatching(/^\[rich-content/)])
})

test('the host hears instead of the console; a host that throws harms no reporter', () => {
  const heard = heardConsole()
  const told = vi.fn()
  registerKindHost({ captureError: told, reportKindComponentIncident: told })
  captureRichContentError({ message: 'No view.' })
  reportKindComponentIncident(INCIDENT)
  expect(told.mock.calls).toEqual([[{ source: 'rich-content', message: 'No view.' }], [INCIDENT]])
  expect(heard.error).toEqual([])

  registerKindHost({ captureError: refuse, reportKindComponentIncident: refuse })
  captureRichContentError({ message: 'No view.' })
  reportKindComponentIncident(INCIDENT)
  expect(heard.error).toEqual([
    '[rich-content:rich-content] No view.',
    "[rich-content] the host's reporter of kind component incidents threw",
  ])
})

test('without a host an incident is a warning', () => {
  const { warn } = heardConsole()
  reportKindComponentIncident(INCIDENT)
  expect(warn).toEqual(['[rich-content] kind component incident (render_block_failed) for "recipe": It threw.'])
})
