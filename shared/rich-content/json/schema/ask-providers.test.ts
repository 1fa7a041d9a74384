/*
 * Checks that answers are shared by a schema's text and that a failed one is forgotten.
 */
import { expect, test, vi } from 'vitest'
import { askProviders, wereProvidersAsked } from './ask-providers'

test('a schema is asked about once, and again only after a failure', async () => {
  const finding = { provider: 'openai', severity: 'error', path: '#', message: 'No' }
  // The answers in turn: a refusal, one without a list of findings, and then good ones.
  const check = vi
    .fn<(schema: unknown) => Promise<unknown>>()
    .mockRejectedValueOnce(new Error('No network'))
    .mockResolvedValueOnce({ findings: 'none' })
    .mockResolvedValue({ findings: [finding, null], portable_schema: {} })
  const ask = () => askProviders('{"type":"object"}', check)
  const first = ask()
  expect(ask()).toBe(first)
  await expect(first).rejects.toThrow('No network')
  await expect(ask()).rejects.toThrow('The check did not answer')
  expect(wereProvidersAsked('{"type":"object"}')).toBe(false)
  expect((await ask()).report).toEqual({ findings: [finding], portable_schema: {} })
  await ask()
  // Five asks make three checks: the second shares the first's promise and the last gets the kept
  // answer.
  expect(check.mock.calls).toEqual([[{ type: 'object' }], [{ type: 'object' }], [{ type: 'object' }]])
})
