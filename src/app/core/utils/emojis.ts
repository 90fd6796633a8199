/** Those that residents can put into a message or on a picture. */
export const emojis = '😀 😁 😂 😊 😍 😘 😎 😢 😭 😡 👍 👏 🙏 ❤️ 🌹 🎉 🐶 🐱 🍚 🏠 ☀️ 🌙 💊 🛁'.split(' ');
