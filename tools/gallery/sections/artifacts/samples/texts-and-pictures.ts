/*
 * A file tree, drawings, a document and a bare value, each as the text its block would carry.
 * `PICTURE` is used twice, as the source of an `svg` block and, encoded by `BADGE`, as an image
 * address.
 */
import type { ArtifactSample } from '../sample'

/**
 * Some entries have a note after spaces and some have none, and one has an arrow instead.
 */
const TREE = `harbour/
├── guide/                    what visitors read
│   ├── tides.md              when boats can leave, and how long the way back is open
│   ├── moorings.md
│   └── opening-hours.md -> **new**
│
├── pictures/
│   ├── lighthouse.svg
│   └── old-pier/
│       ├── 1911-postcard.png found in the cellar of the harbour office
│       └── 1934-storm.png
└── readme.txt`

const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 160">
  <title>High and low water</title>
  <rect width="320" height="160" fill="#dbeafe" />
  <path d="M0 90 Q40 30 80 90 T160 90 T240 90 T320 90 V160 H0 Z" fill="#2563eb" />
  <a href="https://northwind.example/"><text x="16" y="28" font-size="16" fill="#1e3a8a">Northwind harbour</text></a>
</svg>`

/**
 * The encoding is needed because a bare `#`, as in the colour `#dbeafe`, would begin the fragment
 * of the address and cut the picture off there.
 */
const BADGE = `data:image/svg+xml,${encodeURIComponent(PICTURE)}`

const DOCUMENT = `# Leaving the harbour

1. Look up **high water**.
2. Leave an hour before it.

> The office is open until six.`

/**
 * The second `svg` holds a sentence and no markup, which is the case of a picture that can't be
 * drawn. The image has its address both as the content and as `src` in the metadata.
 */
const samples: readonly ArtifactSample[] = [
  { title: 'Tree', type: 'tree', content: TREE },
  { title: 'SVG picture', type: 'svg', content: PICTURE },
  { title: 'Picture without a drawing', type: 'svg', content: 'Here the lighthouse was to be drawn.' },
  {
    title: 'Picture',
    type: 'image',
    content: BADGE,
    canvasType: 'image',
    metadata: { title: 'The harbour', src: BADGE },
  },
  { title: 'Document', type: 'markdown', content: DOCUMENT, canvasType: 'markdown' },
  {
    title: 'Structured value',
    type: 'kind_value',
    content: '{"harbour": "Northwind", "depth": 4.1, "open": true}',
    canvasType: 'kind_value',
  },
]

export default samples
