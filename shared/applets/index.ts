// The tools that organizations make for themselves. Their hosts and the kit that they are written with import one
// module at a time: `./contract` is all that both know.
export {}
