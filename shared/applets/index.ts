// The tools that organizations make for themselves. Their hosts and the kit that they are written with import one
// module at a time. `./contract` and `./jobs` lie below both: what they know of each other, and how jobs are followed.
export {}
