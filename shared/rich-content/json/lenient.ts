import { parseJson } from '@quendal/kit/parse-json'

/** Commands of TeX that mathematics in a JSON text may name with a single backslash. */
const TEX_COMMAND_NAMES =
  'alpha.beta.gamma.delta.epsilon.varepsilon.zeta.eta.theta.vartheta.iota.kappa.lambda.mu.nu.xi.pi.varpi.rho.varrho.sigma.varsigma.tau.upsilon.phi.varphi.chi.psi.omega.Gamma.Delta.Theta.Lambda.Xi.Pi.Sigma.Upsilon.Phi.Psi.Omega.frac.dfrac.tfrac.cfrac.sqrt.binom.sum.prod.int.iint.iiint.oint.lim.limsup.liminf.max.min.sup.inf.arg.det.dim.gcd.ker.log.ln.lg.exp.sin.cos.tan.cot.sec.csc.arcsin.arccos.arctan.sinh.cosh.tanh.coth.times.div.cdot.cdots.ldots.dots.vdots.ddots.pm.mp.ast.star.circ.bullet.oplus.ominus.otimes.odot.wedge.vee.cap.cup.setminus.leq.le.geq.ge.neq.ne.equiv.approx.sim.simeq.cong.propto.ll.gg.subset.subseteq.supset.supseteq.in.notin.ni.forall.exists.nexists.neg.land.lor.implies.iff.to.mapsto.rightarrow.leftarrow.Rightarrow.Leftarrow.leftrightarrow.Leftrightarrow.longrightarrow.uparrow.downarrow.infty.partial.nabla.emptyset.varnothing.ell.hbar.Re.Im.aleph.angle.triangle.perp.parallel.mid.therefore.because.prime.degree.left.right.big.Big.bigg.langle.rangle.lfloor.rfloor.lceil.rceil.lvert.rvert.lVert.rVert.overline.underline.overbrace.underbrace.hat.widehat.tilde.widetilde.bar.vec.dot.ddot.text.textbf.textit.textrm.mathrm.mathbf.mathbb.mathcal.mathit.mathsf.mathfrak.operatorname.boxed.boldsymbol.begin.end.quad.qquad.hspace.vspace.displaystyle.limits.nolimits.not.mod.bmod.pmod.choose.over.newline.tag.label.color.cancel.stackrel.overset.underset.xrightarrow'.split(
    '.',
  )

/** The longest name first, so that the rest of a shorter one isn't taken for letters after it. */
const LONGEST_FIRST = TEX_COMMAND_NAMES.toSorted((one, other) => other.length - one.length).join('|')

/** One that never ends reaches to the text's end, or the search would start anew at each quote in it. */
const STRINGS = /"(?:[^"\\]|\\.)*"?/gs

/** An escape with what it escapes, so that a doubled backslash is passed as one; and the command that it may begin. */
const COMMANDS = new RegExp(`\\\\(?:(${LONGEST_FIRST})|.)`, 'gs')

/** After a line break or a tab the rest of these reads as a word or a letter, as in "\nu" and "\tan". */
const LIKE_WORDS = new Set(['nu', 'ne', 'ni', 'neg', 'nexists', 'to', 'tan'])

function doubleBackslashes(text: string, isMeant: (name: string, next: string) => boolean): string {
  return text.replace(STRINGS, (string) =>
    string.replace(COMMANDS, (found, name: string | undefined, at: number) =>
      name !== undefined && isMeant(name, string[at + found.length] ?? '') ? `\\${found}` : found,
    ),
  )
}

/** In a valid text "\frac" is a form feed and "rac", which nobody writes; but a tab may stand before "extra". */
const isMeantInValidText = (name: string, next: string) => !/[a-z]/i.test(next) && !LIKE_WORDS.has(name)

/** Reads JSON whose strings hold TeX, also where a command has one backslash and JSON wants two. Null when it can't. */
export function parseJsonLenient(input: unknown): unknown {
  const text = String(input)
  const isValid = parseJson(text) !== undefined
  return parseJson(doubleBackslashes(text, isValid ? isMeantInValidText : () => true)) ?? null
}
