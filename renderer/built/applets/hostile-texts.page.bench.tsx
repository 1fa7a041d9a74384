import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { lintComponentApplet } from './mount/lint/component-lint'
import { classesIn } from './mount/styles/page-classes'
import { writtenUtilities } from './mount/styles/unstyled-classes'
import { findSecretShapes, findTokenPath } from './pages/bridge/find-secrets'
import { injectPageBridge } from './pages/bridge/inject-page-bridge'
import { cleanPageText } from './pages/bridge/page-errors'
import { shortSentence } from './pages/runs/action-words'

benchmarkReaders(
  'Applets',
  {
    'the lint': (text) => lintComponentApplet({ 'app.tsx': text }, 'app.tsx'),
    'secrets in it': (text) => [findSecretShapes(text), findTokenPath(text)],
    'the bridge': (text) => injectPageBridge(text, 'n', 's'),
    'an error that a page tells': (text) => cleanPageText(text, 400),
    'what an action says': shortSentence,
    'its classes': (text) => [classesIn(text), writtenUtilities({ 'app.tsx': text })],
  },
  [
    ...[
      'window',
      'window ',
      'window as any',
      'top.',
      'const a = window',
      'const a: ',
      'let a=(self.',
      'import ',
      'orvek',
    ],
    ...[
      'orvek.',
      'orvek .',
      '{orvek,',
      '(orvek,',
      '(orvek=',
      '/*',
      "\\'",
      '\\`',
      '//',
      '<orvek-embed',
      'createElement(',
    ],
    ...['Bearer ', 'Bearer a', 'eyJ', 'eyJaaaaaa.', 'sk-', 'ghp_', 'AKIA', 'AIza', '//a:', '//a:a', 'a1', '0f', 'a+'],
    ...['className="', 'className={', 'className={"', '.a', '.\\', '<head', '<!--', '<html ', 'data:', 'http:'],
  ],
)
