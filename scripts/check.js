console.error('The editor has no window yet.')
process.exit(1)
