/*
 * Renders snippets, code blocks, the code artifact and language labels in a browser, and checks
 * what a reader gets to see. The cases change the props of one rendered page where they can, so
 * they also cover the step from one form to another. Tests share only `takeBack`, through which a
 * registered kind host is removed after its test.
 */
import type { AppPartProps } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { registerKindHost } from '../host/register'
import CodeArtifact, { type CodeArtifactProps } from './code-artifact'
import { CodeBlock } from './code-block'
import { InlineCodeSnippet } from './inline-code-snippet'
import { LanguageLabel } from './languages/language-label'

let takeBack: (() => void) | undefined
// Until a test has registered a host there is nothing to take back, and the optional call does
// nothing.
afterEach(() => takeBack?.())

const KIND_CODE = '// saved\n{"__kind": "recipe", "title": "Soup"}'

test('a snippet without code draws nothing, one without a language is plain', async () => {
  const page = await render(<InlineCodeSnippet code="" language="ts" />)
  expect(page.container.innerHTML).toBe('')
  await page.rerender(<InlineCodeSnippet code="npm test" />)
  await expect.element(page.getByText('code', { exact: true })).toBeVisible()
  expect(page.container.querySelector('pre')).toBeNull()
})

test('variables are chips where they are asked for', async () => {
  const page = await render(<InlineCodeSnippet code="Dear {{guest_name}}" language="text" renderVariables />)
  expect(page.container.querySelector('[data-variable-chip]')?.textContent).toBe('Guest Name')
  // The same props without a variable in the code lead to the coloured `pre`: asking for chips
  // gives up the colours only where there is a chip to draw.
  await page.rerender(<InlineCodeSnippet code="Dear guest" language="text" renderVariables />)
  await expect.poll(() => page.container.querySelector('pre')?.textContent).toBe('Dear guest')
})

test('a value of a kind goes to the host, unless its source is wanted', async () => {
  // Without data the gate falls back to its children, which are the ordinary drawing of the code.
  const Gate = ({ component, data, children }: AppPartProps['KindDataGate']) =>
    data ? <b>{`${component}: ${JSON.stringify(data)}`}</b> : children
  takeBack = registerKindHost({ app: { KindDataGate: Gate } })
  // `KIND_CODE` has a comment line and spaces, but the gate gets the parsed value, so its JSON
  // comes out in this compact form.
  const value = '{"__kind":"recipe","title":"Soup"}'
  const page = await render(<InlineCodeSnippet code={KIND_CODE} language="json" />)
  await expect.element(page.getByText(`InlineCodeSnippet: ${value}`)).toBeVisible()
  await page.rerender(<CodeBlock code={value} language="" />)
  await expect.element(page.getByText(`CodeBlock: ${value}`)).toBeVisible()
  for (const shown of [{ showSource: true }, { inline: true }, { isStreamActive: true }]) {
    await page.rerender(<CodeBlock code={value} language="json" {...shown} />)
    await expect.poll(() => page.container.querySelector('code')?.textContent).toBe(value)
    // All three props keep the code as code, but only a source that was asked for is marked as
    // such.
    expect(page.container.querySelector('[data-kind-source]') !== null).toBe('showSource' in shown)
  }
})

test.for<[props: CodeArtifactProps, language: string, code: string]>([
  [{ data: 'let a', metadata: { language: 'ts' } }, 'TypeScript', 'let a'],
  [{ data: { language: 'py' }, raw: 'print()' }, 'Python', 'print()'],
  [{ data: null }, 'Text', ''],
  [{ data: 'ls \u2067# all\x15' }, 'Text', 'ls # all'],
])('the code artifact %j', async ([props, language, code]) => {
  const page = await render(<CodeArtifact {...props} />)
  await expect.element(page.getByText(language, { exact: true })).toBeVisible()
  // In the last case the direction mark and the control character must be gone from the drawn
  // code. The second case shows that `raw` is the code when `data` only names the language.
  expect(page.container.querySelector('code')?.textContent).toBe(code)
})

test('a language is named in words, whatever the fence calls it', async () => {
  // These cover blanks and capitals, aliases, no name and an unknown name. `constructor` is a name
  // that plain objects inherit, so a lookup that took inherited values would not return the text.
  const languages = [' TSX ', 'mts', 'zsh', 'console', 'patch', '', 'haskell', 'constructor']
  const { container } = await render(languages.map((name) => <LanguageLabel key={name} language={name} typeLabel />))
  expect([...container.querySelectorAll('[data-block-type-label]')].map((label) => label.textContent)).toEqual([
    'TypeScript',
    'TypeScript',
    'Bash',
    'Shell',
    'Diff',
    'Code',
    'haskell',
    'constructor',
  ])
  // Glyphs may arrive after the names, so the test waits until none is pending.
  await expect.poll(() => container.querySelectorAll('[data-glyph-pending]').length).toBe(0)
})
