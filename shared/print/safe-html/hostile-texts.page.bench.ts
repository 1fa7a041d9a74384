/*
 * Hands both sanitizers to a shared benchmark, with unfinished tags, strings and comments among
 * the pieces.
 */
import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { sanitizeCss, sanitizePrintHtml } from '.'

benchmarkReaders('Safe HTML', { 'markup for print': (text) => sanitizePrintHtml(text) }, [
  '<b ',
  '<b>',
  '<p title="',
  '&amp',
  '</b>',
])

/** Longer style texts are dropped whole. */
const LONGEST = 262_144

// Cut to the limit, since a dropped text would measure nothing.
benchmarkReaders('Safe HTML', { 'styles of a site': (text) => sanitizeCss(text.slice(0, LONGEST)) }, [
  'a{b:"',
  'a{b:c}',
  'url(',
  'url("',
  '"\\',
  '/*',
  'a,',
])
