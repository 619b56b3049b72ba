// jsdom makes a new bidi-js for each element with `dir="auto"`, and each reads its whole table of characters again.
// Loaded before jsdom, this hands out one instance.
const { Module } = require('node:module')

const file = require.resolve('bidi-js')
const bidi = require(file)()
require.cache[file] = Object.assign(new Module(file), { exports: () => bidi, loaded: true })
