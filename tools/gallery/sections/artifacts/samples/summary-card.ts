/*
 * A short contact card in Markdown, with bold lines as headings over its lists.
 */
import type { ArtifactSample } from '../sample'

const OFFICE = `**The harbour office**

**Hours**
- Open from eight to six
- Closed on Sundays

**Reach us**
- office@northwind.example`

const sample: ArtifactSample = { title: 'Summary card', type: 'structured_info', content: OFFICE }

export default sample
