/**
 * Supplies Markdown samples for the export and picture examples. The drawing is a data URL, so it
 * needs no network; it is percent-encoded because a bare # in a colour would begin a fragment and
 * cut the SVG short. The long answer embeds it and computes its bulky parts: a table of 24 columns
 * and a code line of 12 × 27 = 324 characters. Its cells follow from the column, so column index 1
 * gives 7919 % 997 = 940 every time. Backticks and backslashes meant for the Markdown are escaped,
 * since the text is a template literal.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="480" height="160"><rect width="480" height="160" fill="#bfdbfe"/><path d="M0 130 120 40l90 70 80-50 190 90v10H0z" fill="#1e3a8a"/><circle cx="400" cy="40" r="18" fill="#fbbf24"/></svg>',
)}`

/** A long answer with everything in it. */
export const ANSWER = `<thinking>This never reaches paper.</thinking>

# How a lake freezes

Water is densest at 4 °C. That one fact keeps fish alive.[^density]

**In short:** the lake turns over once, then it *freezes from above*.
**Careful:** ice under 10 cm carries ~~a car~~ nobody.

## The steps

1. The surface cools, and sinks.
   It is replaced by warmer water.
2. At 4 °C the sinking stops. Measure it with

\`\`\`python
def density(t: float) -> float:
    """Kelvin? No: degrees Celsius."""
    return 999.97 * (1 - (t - 4) ** 2 / 508_929)


print(density(0) < density(4))
\`\`\`

3. Ice forms, since $\\rho_\\text{ice} < \\rho_\\text{water}$:
   - thin and dark at first,
   - then white with snow.

- [x] Bring an ice drill
- [ ] Tell somebody where you are

> [!tip] Listen first
> ==Ice that sings== is thick enough.

### Why does ice float?

Because its molecules keep their distance, as in \\(\\ce{H2O}\\):

$$
\\Delta T_f = K_f \\cdot b \\cdot i = \\frac{R\\,T_f^2 M}{\\Delta H_\\text{fus}} \\, b \\, i
$$

> Never trust blue ice near a river's mouth.
>
> | Thickness | Carries |
> |--:|:-:|
> | 10 cm | a person |

| Month | Mean °C | Ice, in cm | Formula |
|---|--:|:-:|---|
| December | -1.5 | 4 | $h = \\sqrt{2kt}$ |
| January | -6.2 | 19 | \`a \\| b\` |
| February | -5.8 | 27 | see [the tables](https://ice.example/tables_(winter)) |

![The lake in March](${PICTURE})

***

\`\`\`mermaid
graph LR; warm --> cold --> ice
\`\`\`

\`\`\`chart
{"never": "answers"}
\`\`\`

<artifact type="react" title="An ice calculator">
export const Ice = ({ days }) => <b>{Math.sqrt(days) * 2.4} cm</b>
</artifact>

<artifact type="checklist" title="Before you go">
- Ask the **locals**
- Take \`ice picks\`
</artifact>

\`\`\`json
{"__kind": "flashcard_set", "cards": [{"front": "Densest water", "back": "4 °C"}, {"front": "Safe for one person", "back": "10 cm"}]}
\`\`\`

<!-- pagebreak -->

# ====

Text in Arabic: الجليد يطفو على الماء. Emoji: 🧊🐟. If a<b and b < c, then a < c.

| ${Array.from({ length: 24 }, (_, column) => `C${column + 1}`).join(' | ')} |
|${'---|'.repeat(24)}
| ${Array.from({ length: 24 }, (_, column) => (column * 7919) % 997).join(' | ')} |

\`\`\`
${'one-very-long-line-of-code '.repeat(12)}
\`\`\`

[^density]: Measured by *Hope* in 1805: see the [paper](https://ice.example/hope).
`

/**
 * Markdown in which formulas and raw HTML cut into each other: dollar signs open inside an image's
 * text, in a title and in an attribute's name, where replacing them with rendered math could break
 * the surrounding markup. Script, style, frame, MathML and SVG elements follow. The last line
 * leaves a textarea open, and the words after it are meant to remain. Put into a page as raw HTML,
 * the broken images would call alert, so treat this text as input for a renderer and not as
 * markup.
 */
export const HOSTILE_ANSWER = `![$x^2$ <img src=x onerror=alert(1)//](a.png)

<img name="close" src="x" onerror="alert(1)"> <a href="java&#115;cript:alert(1)" title='$y"><script>alert(1)</script>$'>Press</a>

<script>alert(1)</script><style>* { display: none }</style><iframe src="https://tracker.example"></iframe>

<math><mtext data-$z$="1">$a$</mtext></math>

<svg onload="alert(1)"><text>drawn</text></svg> and words after an open <textarea> stay.
`
