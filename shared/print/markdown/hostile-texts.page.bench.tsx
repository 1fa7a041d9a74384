/*
 * Hands four readers of markdown to a shared benchmark, along with short fragments such as
 * unclosed tags, brackets and emphasis. Two readers put something before the text: the definition
 * of a note, or an artifact's opening tag without its closer.
 */
import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { unwrapArtifactsToMarkdown } from './answer-text/artifact-text'
import { markdownToArticleHtml, markdownToHtml } from './converter/convert'

benchmarkReaders(
  'Markdown on paper',
  {
    'its HTML for a page': (text) => markdownToHtml(text),
    'its HTML for an article': (text) => markdownToArticleHtml(text),
    // With a note, all lines are searched for references to it.
    'its notes': (text) => markdownToArticleHtml(`[^a]: b\n\n${text}`),
    'its artifacts as markdown': (text) => unwrapArtifactsToMarkdown(`<artifact>${text}`),
  },
  [
    '<b ',
    '<a "',
    '<script>',
    '<artifact ',
    '<artifact>\n',
    '![',
    '[^a',
    '[^a]',
    '\n    a',
    '1. a\n',
    '- a\n  ',
    '$a$ ',
    '**a ',
    '***',
    '<div>\n',
    '> |a|\n> |-|\n\n',
  ],
)
