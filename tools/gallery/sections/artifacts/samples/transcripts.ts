/*
 * Supplies two transcript samples for the gallery, a short handwritten one that mixes notations
 * for time and speaker, and a long generated one.
 */
import type { ArtifactSample } from '../sample'

/**
 * Times stand in brackets, in bold and in a bare range, one speaker has no colon, and one line
 * runs right to left: keep these irregularities when editing.
 */
const MEETING = `# Full Transcription
# Harbour meeting
## Thursday, before the tide

The recorder was late, so the first words are missing.

**00:00 - 00:20**
**Ada:** Good morning. Is the crane repaired?
We need it at nine.

[00:24] Ben: It is. The new rope (the blue one) came yesterday at 17:30.

[01:05] **Cleo** Then I ask for berth three.

01:10 - 01:40
**Ada:** Berth three has no light. Take four, and tell the pilot. He wants to know an hour before.
**Ben:** أنا سأخبره الآن.
`

/**
 * One line per five seconds: place 4999 gives minute 416 and second 35, so the last line starts at
 * 06:56:35.
 */
const minutes = Array.from({ length: 5000 }, (_, place) => {
  const [minute, second] = [Math.floor(place / 12), (place % 12) * 5]
  const time = [Math.floor(minute / 60), minute % 60, second].map((part) => String(part).padStart(2, '0')).join(':')
  return `[${time}] ${place % 2 ? 'Pilot' : 'Watch'}: Mark ${place + 1}, ${place % 7 ? 'nothing in sight' : 'a light ahead. It blinks twice, then waits'}.`
})

const samples: readonly ArtifactSample[] = [
  { title: 'Transcript', type: 'transcript', content: MEETING },
  { title: 'Transcript of seven hours', type: 'transcript', content: `# The night watch\n\n${minutes.join('\n')}` },
]

export default samples
