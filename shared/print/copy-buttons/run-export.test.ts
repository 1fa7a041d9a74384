import { heardConsole } from '@quendal/kit/testing/console'
import { type ArtifactsInWords, loadArtifactsInWords } from '@quendal/rich-content/artifacts/in-words'
import { beforeAll, expect, test } from 'vitest'
import { downloadFormats, printInWords, titleOf } from './run-export'
import { withPictures } from './with-pictures'

let inWords: ArtifactsInWords
beforeAll(async () => {
  inWords = await loadArtifactsInWords()
})

test.for([
  ['its settings', '---\ntitle: The fair\n---\n# In short', 'The fair'],
  ['its first heading', 'Words\n\n## In **short** ##\n\n# Later', 'In short'],
  [
    'an artifact in it',
    'Look:\n\n```json\n{"__kind": "quiz_set", "title": "Oil", "questions": [{"question": "Why?"}]}\n```',
    'Oil',
  ],
  ['no line of its code', '```sh\n# install it\nnpm install\n```\n\nDone.', undefined],
] as const)('a text is called by %s', ([, text, title]) => {
  heardConsole()
  expect(titleOf(text, inWords)).toBe(title)
})

test('the menu begins with what most people want', () => {
  const labels = downloadFormats({ text: '# A', isMarkdown: true, stripThinking: false }).map(({ label }) => label)
  expect(labels).toEqual([
    'PDF',
    'Word document',
    'EPUB book',
    'HTML page',
    'Markdown',
    'Plain text',
    'JSON',
    'Compact JSON',
  ])
})

test('flashcards have their own form on paper, unless that would leave out what they say', () => {
  heardConsole()
  const printed = (card: object) => {
    const body = JSON.stringify({ __kind: 'flashcard_set', cards: [card] })
    const form = printInWords({ source: 'fence', type: 'json', body }, inWords)
    return form && 'html' in form ? form.html : undefined
  }
  expect(printed({ id: 1, front: 'Ebb', back: 'Out' })).toBeUndefined()
  expect(printed({ front: 'Ebb', back: 'Out', example: 'At six' })).toMatch(/Ebb[\s\S]*Out[\s\S]*At six/)
  expect(printed({ term: 'Ebb', definition: 'Out' })).toMatch(/Ebb[\s\S]*Out/)
})

test('the title of a slide stays with its words on paper', () => {
  heardConsole()
  const body = '{"__kind": "presentation_deck", "slides": [{"title": "Thanks", "quote": "Take your time."}]}'
  expect(printInWords({ source: 'fence', type: 'json', body }, inWords)).toHaveProperty(
    'html',
    expect.stringMatching(/orvek-with-heading.*Thanks[\s\S]*Take your time/),
  )
})

test('a file has a picture where the text has a diagram, and the text of what could not be drawn', async () => {
  heardConsole()
  const text = '```mermaid\ngraph TD\n```\n\n```diagram\na\n```\n\n```chart\n{}\n```\n\n```sh\nls\n```\n'
  const written = await withPictures(text, {
    renderBlock({ type, body }) {
      if (type === 'chart') throw new Error('no figures')
      if (type === 'diagram') return { svg: body, alt: 'Flowchart diagram' }
      return type === 'mermaid' ? { svg: body, caption: 'The [new] way' } : undefined
    },
    toPng: async (svg) => new Blob([svg]),
  })
  expect(written).toBe(
    `![The \\[new\\] way](data:image/png;base64,${btoa('graph TD')})\n\n![](data:image/png;base64,${btoa('a')} "Flowchart diagram")\n\n\`\`\`chart\n{}\n\`\`\`\n\n\`\`\`sh\nls\n\`\`\`\n`,
  )
})

test('a letter has the picture that an answer draws, and not the words in it', async () => {
  const svg = '<svg viewBox="0 0 9 9"><desc>At most 4200</desc><svg></svg><text opacity="0">4200</text></svg>'
  const picture = (body: string) => `![](data:image/png;base64,${btoa(body)} "")`
  const written = await withPictures(`A <svg and ${svg} or \`<svg>\`\n\n\`\`\`svg\n${svg}\n\`\`\`\n`, {
    renderBlock: () => undefined,
    toPng: async (drawing) => new Blob([drawing]),
  })
  expect(written).toBe(`A <svg and\n\n${picture(svg)}\n\nor \`<svg>\`\n\n${picture(svg)}\n\n`)
})
