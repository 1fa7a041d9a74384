/** Commands that formulas on the screen may use and this typesetter lacks: each with what it stands for. */
const DEFINITIONS = String.raw`
\bm \boldsymbol{#1}
\bold \mathbf{#1}
\sout \cancel{#1}
\underbar \underline{#1}
\operatornamewithlimits \operatorname*{#1}
\providecommand \newcommand
\argmin \operatorname*{arg\,min}
\argmax \operatorname*{arg\,max}
\plim \operatorname*{plim}
\arctg \operatorname{arctg}
\arcctg \operatorname{arcctg}
\cosec \operatorname{cosec}
\cotg \operatorname{cotg}
\ctg \operatorname{ctg}
\tg \operatorname{tg}
\sh \operatorname{sh}
\ch \operatorname{ch}
\th \operatorname{th}
\cth \operatorname{cth}
\R \mathbb{R}
\N \mathbb{N}
\Z \mathbb{Z}
\reals \mathbb{R}
\Reals \mathbb{R}
\natnums \mathbb{N}
\cnums \mathbb{C}
\Complex \mathbb{C}
\Alpha \mathrm{A}
\Beta \mathrm{B}
\Epsilon \mathrm{E}
\Zeta \mathrm{Z}
\Eta \mathrm{H}
\Iota \mathrm{I}
\Kappa \mathrm{K}
\Mu \mathrm{M}
\Nu \mathrm{N}
\Omicron \mathrm{O}
\Rho \mathrm{P}
\Tau \mathrm{T}
\Chi \mathrm{X}
\dag \dagger
\ddag \ddagger
\infin \infty
\isin \in
\notni ∌
\plusmn \pm
\empty \emptyset
\exist \exists
\weierp \wp
\larr \leftarrow
\rarr \rightarrow
\harr \leftrightarrow
\lArr \Leftarrow
\rArr \Rightarrow
\hArr \Leftrightarrow
\lang \langle
\rang \rangle
\llbracket ⟦
\rrbracket ⟧
\colonequals \coloneqq
\equalscolon \eqqcolon
\medspace \:
\thickspace \;
\enskip \enspace
\pounds £
\P ¶
\textcopyright ©
\textregistered ®
`

const argumentsOf = (definition: string) => (definition.includes('#1') ? 1 : 0)

export const TEX_MACROS: Readonly<Record<string, readonly [definition: string, args: number]>> = Object.fromEntries(
  Array.from(DEFINITIONS.matchAll(/^\\(\w+) (.+)$/gm), ([, name = '', definition = '']) => [
    name,
    [definition, argumentsOf(definition)],
  ]),
)
