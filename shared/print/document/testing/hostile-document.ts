// Texts that are odd, huge or meant to break a file.
import { PICTURE } from './long-document'

/**
 * Calls write with 0 up to count - 1 and joins the results, so numbering starts at 0.
 */
const repeat = (count: number, write: (index: number) => string, between = '') =>
  Array.from({ length: count }, (_, index) => write(index)).join(between)

/**
 * A header, its divider and one row of 60 cells each, from C0 to C59. The bar before the first
 * cell is written apart, because each cell brings only its closing one.
 */
const wideTable = [
  `|${repeat(60, (index) => ` C${index} |`)}`,
  `|${repeat(60, () => '---|')}`,
  `|${repeat(60, (index) => ` ${index} |`)}`,
].join('\n')

/**
 * The single body row holds 15,000 characters beside 4,500.
 */
const tallRow = `| a | b |\n|---|---|\n| ${'very tall '.repeat(1500)} | ${'tall '.repeat(900)} |`

export const HOSTILE_DOCUMENT = `---
title: "</title><script>alert(1)</script> שלום / ${'long '.repeat(55)}"
author: "Ada & <Ben>"
date: tomorrow
lang: pt_BR
cover: true
references:
  - { id: constructor, title: "A <b>bold</b> & \\u000b title", issued: 2001 }
  - { id: __proto__, title: B, issued: 2002 }
  - { id: "a/b", title: C }
---

<!-- section: landscape -->

[[toc]]

# Note 1

# 

# constructor

# length

# Note 1 {#note-1}

# שלום לכולם

### Deep

Words\u000b from\u000c elsewhere\uffff, \u0001and [@constructor] [@__proto__] [@a/b] [@constructor, preface].

[run](java&Tab;script:alert(1)) [nowhere](http://exa mple) [relative](other/page.html) [own](#length) [lost](#lost)
[a note in a link[^1] and @fig:same](https://example.com/?a=1&b=<2>) <https://[::1> [bad](http://%zz/)

<script>alert(2)</script><img src=x onerror=alert(3)>

$a<b$ and $$$$ and $\\text{</mtext><script>}$ and $x_1^2$ — $$ \\frac{a}{b} $$ in a line.

$$

$$

$$\\sum^n \\prod_{i} \\int_a^b\\oint f(x)\\,dx$$

![First](${PICTURE}){#fig:same}

![Second](${PICTURE}){#fig:same}

![Cut off](${PICTURE.slice(0, -24)})

Text with ![inline "<picture>"](${PICTURE}) inside.

${'Wort'.repeat(1250)}

${wideTable}

${tallRow}

| only |
|------|

- [ ] 

- 

1. \`\`\`
   code in a list
   \`\`\`

   | t | u |
   |---|---|
   | 1 | 2 |

2. > quote in a list

${repeat(500, (index) => `Mark[^n${index}]`, ' ')}

${repeat(500, (index) => `[^n${index}]: Note ${index}[^1]`, '\n')}

[^1]: A note that refers to itself[^1].

\`\`\`
${repeat(120, (index) => `line ${index}`, '\n')}
\`\`\`

[[references]]

[[references]]

👩‍👩‍👧 in שורה (2024), ١٢٣ [قوس] 们这时 한국어 ᠮ

# The last heading`
