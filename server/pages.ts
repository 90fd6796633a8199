const titles: Record<string, string> = {
  'yhxy.html': '用户协议',
  'ysxy.html': '隐私政策',
  'velmoramzsm.html': '免责声明',
};

/** The agreements live on the product's web host; here they only show that the right one opened. */
export function agreementPage(name: string): string | undefined {
  const title = titles[name];
  return (
    title &&
    `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><style>body{margin:20px;font:15px/1.8 system-ui;color:#333}</style>
<h2>${title}</h2><p>这里是《${title}》的正文。正式版本以产品网站公布的内容为准。</p>`
  );
}
