/*
 * Samples of markup, source code and an embedded page, each with its content as plain text.
 */
import type { ArtifactSample } from '../sample'

const PAGE = `<!doctype html>
<html>
  <head><title>Tides</title></head>
  <body style="font: 16px system-ui; padding: 1rem">
    <h1>High tide</h1>
    <p>Today at four, four metres and ten.</p>
  </body>
</html>`

const COMPONENT = `export default function Tide() {
  return <output>4.1 m</output>
}`

/**
 * The Python sample has its language in `metadata` and not in `language`, so `blockOf` passes it
 * on through the metadata. For the web view the content is the address itself.
 */
const samples: readonly ArtifactSample[] = [
  { title: 'HTML page', type: 'html', content: PAGE },
  { title: 'React component', type: 'react', content: COMPONENT },
  {
    title: 'Code',
    type: 'artifact',
    content: 'high = 4.1\nlow = 0.7\nprint(high - low)',
    metadata: { artifactType: 'code', language: 'python' },
  },
  { title: 'Web view', type: 'iframe', content: 'https://tides.example/today', canvasType: 'iframe' },
]

export default samples
