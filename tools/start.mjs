console.log('So far there is the wire protocol: `npm test` shows that it works, `npm run bench` how fast it is.')
