// One text with everything that a document can hold.

const paragraph = (index: number) =>
  `Paragraph ${index} tells of the harbour, the tide and the people who extraordinarily patiently measure both. `.repeat(
    3 + (index % 5),
  )

/**
 * Month 1 has index 0, so it gets paragraph 0 with 3 + 0 = 3 sentences and paragraph 7 with 3 + 2
 * = 5. The lengths come round again after five indexes.
 */
const CHAPTERS = Array.from(
  { length: 12 },
  (_, index) => `## Measurements of month ${index + 1}\n\n${paragraph(index)}\n\n${paragraph(index + 7)}\n`,
).join('\n')

/** A picture of 48 × 24 pixels. */
export const PICTURE =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAADAAAAAYCAMAAACLI47uAAAAA1BMVEUOpemnQgKgAAAAEklEQVQ4y2NgGAWjYBSMgsEFAASYAAEwai57AAAAAElFTkSuQmCC'

export const LONG_DOCUMENT = `---
title: The Harbour Almanac
subtitle: Tides, boats and 目录
author: Ada Northwind
date: 2026-05-01
cover: true
logo: ${PICTURE}
toc: true
number-sections: true
header: "{title} | | {author}"
first-page: different
paper: a4
references:
  - id: smith2020
    type: book
    title: On Tides
    author: [{ family: Smith, given: Jane }]
    issued: 2020
  - id: constructor
    type: book
    title: Building Piers
    author: [{ family: Pier, given: Tom }]
    issued: 2011
---

[[toc]]

# The harbour

The tide rises twice a day[^tide], as **every** *sailor* ~~hopes~~ knows \`before → after\` [@smith2020, p. 12]. See
[@fig:pier], @tbl:levels and [@sec:formulas], or <https://harbour.example/>. Others disagree [@constructor; @nobody1999].

[^tide]: A day of the moon, that is. It takes *24 hours and 50 minutes*.

    - A list in a note
    - with two items

![The pier at dawn](${PICTURE}){#fig:pier}

![A lost picture](https://harbour.example/lost.png)

| Month | Level | Remark |
|:------|------:|:------:|
| May | 2.41 | $h_0 = \\frac{a}{b}$ |
| June | 2.44 | **calm** and very quiet for the whole of the month |

Table: Levels in metres {#tbl:levels}

- Ropes
  - thick
    - tarred
      - old
- Nets

3. Third
4. Fourth

- [x] Boats counted
- [ ] Nets mended

> [!warning] Mind the ==tide==
> It takes H~2~O and m^2^ along.
>
> - Ropes first
> - [ ] Then the nets

> The sea is patient.
>
> > So are we.

\`\`\`js
function tide(hour) {
	return "höhe → " + Math.sin(hour)
}
\`\`\`

---

# Formulas {#formulas}

Within a line $E = mc^2$ and $\\sum_{i=1}^n x_i$, and by itself:

$$\\int_0^\\infty e^{-x^2}\\,dx = \\frac{\\sqrt{\\pi}}{2}$$

$$\\begin{pmatrix} a & b \\\\ c & d \\end{pmatrix}$$

A broken one: $\\nope$.

# Other scripts

שלום עולם (2024) מאת (IBM) בע"מ.

مرحبا بالعالم، العدد ١٢٣ و 45.

| שם | כמות | הערה |
|----|-----:|------|
| לחם | 12 | Fresh (cold). |

日本語の文章です。漢字とかな。 Emoji: 👩‍👩‍👧 🇩🇪 1️⃣ ⚓.

<!-- section: landscape columns=2 -->

# Many months

${CHAPTERS}

<!-- section: portrait -->

# The end

Last words.

<!-- pagebreak -->

[[references]]
`
