/*
 * Two `diff` samples in two notations: a JSON object that holds both whole texts, and a unified
 * patch as plain text.
 */
import type { ArtifactSample } from '../sample'

/**
 * Between the texts two lines change, one goes and one is new.
 */
const CHANGED = {
  title: 'The harbour guide',
  old: 'Boats leave an hour before high water.\nDogs are welcome.\nThe office is open until six.',
  new: 'Boats leave two hours before high water.\nThe office is open until seven.\nCall when you are late.',
}

const PATCH = `--- guide.txt
+++ guide.txt
@@ -1 +1 @@
-open until six
+open until seven`

const samples: readonly ArtifactSample[] = [
  { title: 'Diff', type: 'diff', content: JSON.stringify(CHANGED, null, 2) },
  { title: 'Patch', type: 'diff', content: PATCH },
]

export default samples
