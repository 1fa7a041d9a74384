import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { decodeHtmlEntities } from '../source/html-text/entities'
import { ensureHtmlDocument, isWholeHtmlDocument, looksLikeHtml } from '../source/html-text/whole-document'
import { standInForeignFrames } from './sandbox/html-frame/document/foreign-frames'
import { rewriteDocumentViewportUnits } from './sandbox/html-frame/document/inline-document'
import { injectLinks } from './sandbox/html-frame/document/links'
import { rewriteViewportUnits } from './sandbox/html-frame/document/rewrite-viewport-units'
import { injectSchemeDefaults } from './sandbox/html-frame/document/scheme-defaults'
import { injectFrameSafety } from './sandbox/html-frame/safety/frame-safety'

benchmarkReaders(
  'Framed pages',
  {
    'whether a text is a page': (text) => [isWholeHtmlDocument(text), looksLikeHtml(text)],
    'a page made of it': ensureHtmlDocument,
    'its embeds': (text) => standInForeignFrames(text),
    'its viewport heights': (text) => [rewriteDocumentViewportUnits(text), rewriteViewportUnits(text)],
    'its entities': decodeHtmlEntities,
    'the scripts that are planted in it': (text) => [
      injectFrameSafety(text),
      injectLinks(text),
      injectSchemeDefaults(text, 'dark'),
    ],
  },
  [
    '<iframe ',
    '<iframe>',
    '<iframe src="https://a">',
    '<iframe src="',
    '</iframe',
    '<head',
    '<head ',
    '<html ',
    '<body ',
    "'",
    '\\"',
    "\\'",
    'url(',
    'url( ',
    '/*',
    '1vh',
    '1.',
    '-',
    '&#',
    '<!',
    '<?',
    '<script ',
    '<script>',
    '<style>',
    '<p style="1vh" ',
  ],
)
