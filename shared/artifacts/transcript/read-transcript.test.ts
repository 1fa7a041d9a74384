/*
 * Pins down how written text and stored values become segments, and how these are turned back into
 * markdown and table rows. The parsing cases go through `linesOf`, which flattens each segment to
 * one string so that a wrong time, speaker or text shows up in a single comparison. The later
 * tests start from plain values and check which fields are kept, filled in or dropped.
 */
import { expect, test } from 'vitest'
import { parseTranscriptMarkdown } from './read-transcript'
import { parseTimecode } from './timecode'
import { segmentsOf } from './transcript-segment'
import { transcriptOf, transcriptRowsForTable, transcriptToMarkdown } from './transcript-value'

/** The segments as "time|seconds|speaker|text". */
const linesOf = (text: string) =>
  parseTranscriptMarkdown(text).segments.map(({ timecode, seconds, speaker = '', text: words }) =>
    [timecode, seconds, speaker, words].join('|'),
  )

// Hours count too: 1:02:03 is 3600 + 120 + 3 = 3723 seconds. What can't be read gives "00:00" with
// two digits for the minutes, while a time that was read loses its leading zero.
test.each([
  ['05:07', '5:07', 307],
  [' 01:02:03 ', '1:02:03', 3723],
  ['99', '00:00', 0],
  ['1:2:3:4', '00:00', 0],
  ['a:07', '00:00', 0],
])('the time %j reads as %s', (text, timecode, seconds) => expect(parseTimecode(text)).toEqual({ timecode, seconds }))

// The header ends at the first line that is neither blank, an announcement nor a heading it can
// use. So "## Later" after "Hi" is no subtitle, and "# Late" after Ann's words is no title. A bold
// range is no title either, because it holds a colon.
test.each([
  ['# Full Transcription\r\n# Team sync\r\n\r\n### Monday\r\nHi', 'Team sync', 'Monday'],
  ['# Audio Transcription\nHi', null, null],
  ['**Team sync**\nHi\n## Later', 'Team sync', null],
  ['**00:00 - 00:15**\nHi', null, null],
  ['**Ann:** hi\n# Late', null, null],
])('the header of %j', (text, title, subtitle) => {
  expect(parseTranscriptMarkdown(text)).toMatchObject({ title, subtitle })
})

// Each case gives its name, the text and the expected lines. A time holds until the next one,
// which is why A and B both get 0:10 - 0:20, while a new range clears the speaker. Fractions are
// cut off, so 00:01:30.500 counts as 90 seconds. In the captions, the "1" and "2" above a time are
// skipped, but the "12" that Ann says is kept.
test.each<[string, string, string[]]>([
  ['a range and its lines', '**00:00 - 00:15**\nHello there\nhow are you', ['0:00 - 0:15|0||Hello there how are you']],
  [
    'a range with a dash',
    '**00:00 – 00:15**\nHello\n00:15—01:00\nyou',
    ['0:00 - 0:15|0||Hello', '0:15 - 1:00|15||you'],
  ],
  ['times in brackets', '[01:02:03] Bob: hi\n[5:07] hello', ['1:02:03|3723|Bob|hi', '5:07|307||hello']],
  ['a bold speaker after a time', '[0:05] **Bob** hi\n[0:06] **Ann:** ho', ['0:05|5|Bob|hi', '0:06|6|Ann|ho']],
  [
    'when words end, too',
    '[00:01:02 --> 00:01:40] Dana: hi\n[1:41 - 1:50] Eli: ho\nFay (2:00–2:05): ha',
    ['1:02 - 1:40|62|Dana|hi', '1:41 - 1:50|101|Eli|ho', '2:00 - 2:05|120|Fay|ha'],
  ],
  ['a time of day is no speaker', '[0:05] At 17:30 we go', ['0:05|5||At 17:30 we go']],
  ['an address is no speaker', '[0:05] https://orvek.example', ['0:05|5||https://orvek.example']],
  ['a speaker before any time', '**Alice:** hi', ['00:00|0|Alice|hi']],
  [
    'further lines stay with their speaker',
    '0:10 - 0:20\n**A:** one\ntwo\n**B:**\nthree\n0:20 - 0:30\nfour',
    ['0:10 - 0:20|10|A|one two', '0:10 - 0:20|10|B|three', '0:20 - 0:30|20||four'],
  ],
  [
    'a colon behind the bold name',
    '**Ann**: hi\n**B. B. :** ho\n**0:07**: so',
    ['00:00|0|Ann|hi', '00:00|0|B. B.|ho **0:07**: so'],
  ],
  ['words before the first range', 'Intro\nwords\n0:10 - 0:20\none', ['00:00|0||Intro words', '0:10 - 0:20|10||one']],
  ['words before a time open its segment', 'Intro\n[0:05] one', ['0:05|5||Intro one']],
  [
    'but nobody is given what others said',
    'Intro\n[0:05] Bob: one\n**A:** two',
    ['00:00|0||Intro', '0:05|5|Bob|one', '0:05|5|A|two'],
  ],
  ['a range without words', '0:00 - 0:05\n0:05 - 0:10\none', ['0:05 - 0:10|5||one']],
  [
    'headings are words, and a bold line is a speaker',
    '# T\n[0:05] a\n**Speaker 2**\n## B\n#### c',
    ['0:05|5||a', '0:05|5|Speaker 2|B #### c'],
  ],
  [
    'a bold time with its speaker',
    '**[00:07] Tom:** hi\n**[0:08]** Ann: ho\n**(0:09)** so',
    ['0:07|7|Tom|hi', '0:08|8|Ann|ho', '0:09|9||so'],
  ],
  ['a part of a second', '[00:01:30.500] Ann: hi\n(00:02:10) ho', ['1:30|90|Ann|hi', '2:10|130||ho']],
  ['a time behind the speaker', 'Ann (0:05): hi\n**Tom B.** [0:06]: ho', ['0:05|5|Ann|hi', '0:06|6|Tom B.|ho']],
  [
    'captions',
    'WEBVTT\n\n1\n00:00:01,000 --> 00:00:04,500\nOne\ntwo\n\n2\n01:05.200 --> 01:08.000 align:start\n<v Ann>12</v>',
    ['0:01 - 0:04|1||One two', '1:05 - 1:08|65|Ann|12'],
  ],
  ['bold words in a line are words', '**One** and **two**', ['00:00|0||**One** and **two**']],
  ['plain text', 'One\ntwo', ['00:00|0||One two']],
  ['nothing', ' \n', []],
])('%s', (_, text, lines) => expect(linesOf(text)).toEqual(lines))

/**
 * Mixes known fields with extra ones (`place`, `mood`), a segment of blank text and an entry that
 * is no object.
 */
const CALL = {
  __kind: 'transcript',
  title: 'Call',
  place: 'Quay',
  segments: [{ timecode: '0:05', speaker: 'Ann', text: 'Hi', mood: 'calm' }, { text: ' ' }, 3],
}

test('a value is written as markdown', () => {
  // Extra fields survive: `mood` goes under its segment and `place` into a section at the end. The
  // blank segment and the 3 leave no trace.
  expect(transcriptToMarkdown(CALL)).toBe(
    '# Call\n\n- **[0:05] Ann:** Hi\n  - **mood:** calm\n\n## Additional details\n\n- **place:** Quay',
  )
})

// The second case also shows precedence: with both given, `data` wins over the markdown in `raw`.
test.each([
  ['data of the server, without any text', { serverData: CALL }],
  ['a value', { data: CALL, raw: '# Other' }],
  ['a value as text', { raw: JSON.stringify(CALL) }],
])('the segments of %s are used as they are', (_, sources) => {
  // Arrays must agree in length here, so the 3 is gone while the blank segment stays, with an id
  // from its place and the default time.
  expect(transcriptOf(sources)).toMatchObject({
    title: 'Call',
    segments: [
      { id: 'segment-0', timecode: '0:05', seconds: 5, speaker: 'Ann', text: 'Hi' },
      { id: 'segment-1', timecode: '00:00', text: ' ' },
    ],
  })
})

test('a segment is what people see of it', () => {
  const segment = { id: 'a', timecode: '0:05', seconds: 5, speaker: 'Ann', text: 'Hi' }
  // `toEqual` fails on an additional field, so this proves that `note` is dropped rather than
  // carried along unseen.
  expect(segmentsOf({ segments: [{ ...segment, note: 'Ann earns 5200' }] })).toEqual([segment])
})

test('of a segment’s time and its seconds, either tells the other', () => {
  const times = [
    { seconds: 65 },
    { timecode: '1:05 - 1:20' },
    { timecode: 'later', seconds: 7 },
    { start: 9.5 },
    { time: '0:01:30.250' },
    {},
  ]
  // 65 seconds read as 1:05, and a range counts from its start. A written time is kept as it
  // stands, even "later", where the given 7 seconds are used. With neither, both fall back to
  // zero.
  expect(segmentsOf({ segments: times })).toMatchObject([
    { timecode: '1:05', seconds: 65 },
    { timecode: '1:05 - 1:20', seconds: 65 },
    { timecode: 'later', seconds: 7 },
    { timecode: '0:09' },
    { timecode: '0:01:30.250', seconds: 90 },
    { timecode: '00:00', seconds: 0 },
  ])
})

// Blank text is no transcript, markdown may sit in `content`, and a value of this kind needs no
// segments to count as one.
test.each([
  [{ raw: ' ' }, undefined],
  [{ data: { content: '# A' } }, 'A'],
  [{ data: { __kind: 'transcript', title: 'B' } }, 'B'],
])('from %j comes the transcript %j', (sources, title) => expect(transcriptOf(sources)?.title).toBe(title))

test('the rows of a table', () => {
  const [segment] = parseTranscriptMarkdown('[0:05] Bob: hi').segments
  // Narrows the type for the lines below, and names the cause if parsing yields nothing.
  if (!segment) throw new Error('There is no segment.')
  // A blank speaker becomes null in a row, as does a missing one in neither of these segments'
  // place.
  expect(transcriptRowsForTable([segment, { ...segment, speaker: ' ' }])).toEqual([
    { time: '0:05', seconds: 5, speaker: 'Bob', text: 'hi' },
    { time: '0:05', seconds: 5, speaker: null, text: 'hi' },
  ])
})
