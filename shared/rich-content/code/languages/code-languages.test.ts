import { expect, test } from 'vitest'
import {
  codeLanguageKey,
  downloadNameFor,
  editorFileExtension,
  editorLanguageOf,
  fileExtensionFor,
  numberLines,
} from './code-languages'

test('the names of a language', () => {
  const languages = [undefined, '', ' TSX ', 'react', 'sh', 'C#', 'Haskell', 'toString']
  expect(languages.map(fileExtensionFor)).toEqual(['.txt', '.txt', '.tsx', '.react', '.sh', '.cs', '.hs', '.tostring'])
  expect(languages.map(editorLanguageOf)).toEqual([
    'plaintext',
    'plaintext',
    'typescript',
    'typescript',
    'shell',
    'c#',
    'haskell',
    'tostring',
  ])
  expect(languages.map(codeLanguageKey)).toEqual(['text', 'text', 'tsx', 'tsx', 'sh', 'c#', 'haskell', 'tostring'])
  expect(languages.map(editorFileExtension).filter(Boolean)).toEqual(['.tsx', '.tsx'])
})

test('lines are numbered to one width', () => {
  expect(numberLines('a\nb', 9)).toBe(' 9 | a\n10 | b')
})

test.for([
  ['ts', 'src/app/main.ts', 'main.ts'],
  ['ts', 'the main file.ts', 'code.ts'],
  ['ts', 'src/main', 'code.ts'],
  [undefined, undefined, 'code.txt'],
  ['zig', '', 'code.zig'],
])('%s code titled %j is saved as %s', ([language, title, name]) => {
  expect(downloadNameFor(language, title)).toBe(name)
})
