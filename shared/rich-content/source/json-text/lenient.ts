import { parseJson } from '@quendal/kit/parse-json'
import { rewriteParts } from './quoted-parts'

/** Commands of TeX that mathematics in a JSON text may name with a single backslash. */
const TEX_COMMAND_NAMES =
  'alpha.beta.gamma.delta.epsilon.varepsilon.zeta.eta.theta.vartheta.iota.kappa.lambda.mu.nu.xi.pi.varpi.rho.varrho.sigma.varsigma.tau.upsilon.phi.varphi.chi.psi.omega.Gamma.Delta.Theta.Lambda.Xi.Pi.Sigma.Upsilon.Phi.Psi.Omega.frac.dfrac.tfrac.cfrac.sqrt.binom.sum.prod.int.iint.iiint.oint.lim.limsup.liminf.max.min.sup.inf.arg.det.dim.gcd.ker.log.ln.lg.exp.sin.cos.tan.cot.sec.csc.arcsin.arccos.arctan.sinh.cosh.tanh.coth.times.div.cdot.cdots.ldots.dots.vdots.ddots.pm.mp.ast.star.circ.bullet.oplus.ominus.otimes.odot.wedge.vee.cap.cup.setminus.leq.le.geq.ge.neq.ne.equiv.approx.sim.simeq.cong.propto.ll.gg.subset.subseteq.supset.supseteq.in.notin.ni.forall.exists.nexists.neg.land.lor.implies.iff.to.mapsto.rightarrow.leftarrow.Rightarrow.Leftarrow.leftrightarrow.Leftrightarrow.longrightarrow.uparrow.downarrow.infty.partial.nabla.emptyset.varnothing.ell.hbar.Re.Im.aleph.angle.triangle.perp.parallel.mid.therefore.because.prime.degree.left.right.big.Big.bigg.langle.rangle.lfloor.rfloor.lceil.rceil.lvert.rvert.lVert.rVert.overline.underline.overbrace.underbrace.hat.widehat.tilde.widetilde.bar.vec.dot.ddot.text.textbf.textit.textrm.mathrm.mathbf.mathbb.mathcal.mathit.mathsf.mathfrak.operatorname.boxed.boldsymbol.begin.end.quad.qquad.hspace.vspace.displaystyle.limits.nolimits.not.mod.bmod.pmod.choose.over.newline.tag.label.color.cancel.stackrel.overset.underset.xrightarrow.backslash.bf.bot.bowtie.blacksquare.breve.fbox.flat.frown.footnotesize.natural.ncong.nearrow.ngeq.ngeqslant.nleq.nleqslant.nmid.nonumber.nparallel.nrightarrow.nRightarrow.nsubseteq.nwarrow.rbrace.rbrack.rightharpoonup.rightleftharpoons.rm.root.rtimes.rule.tbinom.textcolor.textnormal.textsc.textsf.textstyle.texttt.thinspace.top.triangleleft.triangleq.triangleright'.split(
    '.',
  )

/** The longest name first, so that the rest of a shorter one isn't taken for letters after it. */
const LONGEST_FIRST = TEX_COMMAND_NAMES.toSorted((one, other) => other.length - one.length).join('|')

/**
 * The command that a backslash may begin, or the escape, so that a doubled backslash is passed as one; or the backslash
 * alone where it begins no escape, as in `\(`.
 */
const COMMANDS = new RegExp(String.raw`\\(?:(${LONGEST_FIRST})|u[\dA-Fa-f]{4}|["\\/bfnrt]|)`, 'g')

/** After a line break or a tab the rest of these reads as a word or a letter, as in "\nu" and "\tan". */
const LIKE_WORDS = new Set(['nu', 'ne', 'ni', 'neg', 'nexists', 'nmid', 'to', 'tan'])

type IsMeant = (name: string, next: string) => boolean

const LETTER = /[a-z]/i

/** Longer commands that begin with a listed one are meant, too; but "\nother" is a line break and a word, and no `\not`. */
const isMeantInBrokenText: IsMeant = (name, next) => !name.startsWith('n') || !LETTER.test(next)

const doubleBackslashes = (text: string, isMeant: IsMeant): string =>
  rewriteParts(text, {
    strings: (string) =>
      string.replace(COMMANDS, (found, name: string | undefined, at: number) => {
        const isCommand = name === undefined ? found === '\\' : isMeant(name, string[at + found.length] ?? '')
        return isCommand ? `\\${found}` : found
      }),
  })

/**
 * In a valid text "\frac" is a form feed and "rac", and "\bigcup" a backspace and "igcup", which nobody writes; but a tab
 * may stand before "extra".
 */
const isMeantInValidText: IsMeant = (name, next) => /^[bf]/.test(name) || (!LETTER.test(next) && !LIKE_WORDS.has(name))

/** The JSON with two backslashes before each TeX command that has one. */
export function withTexBackslashes(text: string): string {
  if (!text.includes('\\')) return text
  return doubleBackslashes(text, parseJson(text) === undefined ? isMeantInBrokenText : isMeantInValidText)
}

/** Reads JSON whose strings hold TeX, also where a command has one backslash and JSON wants two. Null when it can't. */
export function parseJsonLenient(input: unknown): unknown {
  // Without the byte-order mark, too.
  return parseJson(withTexBackslashes(String(input).trim())) ?? null
}
