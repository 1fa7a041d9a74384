/*
 * Measures how steady the drawing of a text stays while it arrives. The Markdown readmes of
 * installed packages, of at most 20,000 characters each, are fed in piece by piece, and those with
 * at least one change are counted.
 */
import { globSync, readFileSync } from 'node:fs'
import { rawHtmlEngine } from '@quendal/rich-content/late-engines/raw-html/raw-html-engine'
import { changesWhileArriving } from '@quendal/rich-content/testing/arriving'
import { benchmark } from '@quendal/testing/benchmark'

const LONGEST = 20_000
/**
 * A text of 20,000 characters comes in steps of 667, one of 30 in steps of 1.
 */
const PIECES = 30

/** Texts by hundreds of writers, none of whom knew of us. */
const libraryTexts = () =>
  new Set(
    globSync('node_modules/{*,@*/*}/{README,readme,Readme}.md')
      .map((file) => readFileSync(file, 'utf8'))
      .filter(({ length }) => length <= LONGEST),
  )

benchmark('Texts that come with libraries, while they arrive', async (row) => {
  await rawHtmlEngine.load()
  const texts = [...libraryTexts()]
  const changed = texts.filter(
    (text) => changesWhileArriving(text, { asProse: true, piece: Math.ceil(text.length / PIECES) }).length > 0,
  )
  row(`of ${texts.length}, those of which something drawn changes its kind or goes away`, changed.length, 0)
})
