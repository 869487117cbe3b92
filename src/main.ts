import './styles/index.css'

// The editor's shell mounts here.
platformAPI?.ipc.send('page-ready')
