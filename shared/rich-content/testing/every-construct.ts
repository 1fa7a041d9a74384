import { settings } from '@quendal/settings'

const ADA = '3f2504e0-4f89-11d3-9a0c-0305e82c3301'

/** Every construct that a text may hold. */
export const EVERY_CONSTRUCT = `---
title: A weekend in Lisbon
---

[toc]

# Two days on foot {#sec:walks}

Go **slowly**, *look up*, and ~~hurry~~ ==rest== often. Water is H~2~O, and the hills rise as x^2^. Press :kbd[Ctrl] to \
save, mind the :span[steep steps]{color=red bg=yellow}, and ask {{guest_name}} first :smile:. It is well known.[^walks] \
So says the guide.<orvekcite n="1"/>

See [the map](https://maps.example/lisbon), [[Packing|the packing list]], [Ada](mention:user/${ADA}) on \
[5 March](mention:date/2026-03-05), and @fig:tram. Section @sec:walks has the rest. The ATM takes most cards.

*[ATM]: Automated teller machine

> [!TIP] Trams
> Line 28 is full after ten.

> [!warning]- What about rain?
> Then go to the tile museum.

!!! question "Where to eat?"
    Where the menu has **no** pictures.

::::tabs
:::tab[Saturday]
1. Alfama
2. Belém
   - the tower
   - the tarts
:::
:::tab[Sunday]
- [x] Buy the train tickets
- [ ] Pack a towel
:::
::::

::::columns
:::column[To bring]
Shoes, water
:::
:::column[To leave]
The car
:::
::::

:::figure[A tram stops after this many metres]{#fig:tram}
$$
s = \\frac{v^2}{2a} \\label{eq:stop}
$$
:::

By \\eqref{eq:stop}, with $a = 2$ and \\(v = 10\\), that is 25.

:::table[What it costs]{#tbl:costs}
| For | Each day | In all |
|---|--:|--:|
| Trams | $7 | $14 |
| \`a \\| b\` in code | $0 | $0 |
:::

![The castle on its hill](${settings.files}/files/${ADA}/download)

![The river at dusk](https://pictures.example/river.png "From the south") \
[![The lines of the trams](${settings.files}/files/${ADA}/download)](https://trams.example)

Pastel de nata
: A small tart, best while it is warm

<details>

A list in HTML:

- one <kbd>key</kbd>

</details>

\`\`\`ts
const cost = (days: number) => days * 60
\`\`\`

> A city of seven hills.
>
> > Some say eight.

---

![[Packing]]

\\newpage

:::aside[One more thing]
Monday is for resting.
:::

<svg viewBox="0 0 10 10"><circle r="5"/></svg>

\`\`\`json
{"ticket": 12345678901234567890, "days": ["Saturday", "Sunday"]}
\`\`\`

[^walks]: Not by everyone.
`
