console.log('TVK');
