import { heardConsole } from '@quendal/kit/testing/console'
import { expect, test } from 'vitest'
import { titleOf } from './run-export'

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
  expect(titleOf(text)).toBe(title)
})
