/*
 * Shows a dialog with two tabs, products and posts, and plays the speech that belongs to the
 * chosen tab. `showHomePromo` opens it with the answers loaded so far and waits for it to close.
 * `HomePromo` keeps these answers, fetches one that is missing when its tab is chosen, and has
 * `readPromo` turn them into what `Products` and `Posts` draw. In both, a tap on a row selects
 * what the banner below offers, and the banner's button opens it.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { openPost } from '@/app/core/navigation/open_post';
import { Carousel } from '@/app/core/widgets/carousel';
import { NetImage } from '@/app/core/widgets/net_image';
import { Tabs } from '@/app/core/widgets/tabs';
import { toast } from '@/app/core/widgets/toast';
import { mallProduct } from '@/app/data/models/mall_product';
import mascot from '@/assets/images/pet/ic_mascot_main.webp';
import type { PetSpokenAnswers } from '../controllers/pet_spoken_answers';
import { type Promo, type PromoProduct, promoSources, readPromo } from '../data/pet_promo_models';
import css from './home_promo.module.css';

/** Recommends a few things to a resident who has just arrived, also aloud unless `isMuted`. Completes when it is closed. */
export async function showHomePromo(answers: unknown[], speech: PetSpokenAnswers, isMuted: boolean) {
  const show = (close: Close) => (
    <HomePromo loaded={answers} speech={speech} isMuted={isMuted} close={close} />
  );
  await nav.cover(show, { undimmed: true });
  // The dialog's effect has no cleanup, so speech that is still playing has to be stopped here
  // once the dialog is closed.
  speech.stopSpeechOutput();
}

interface Props {
  /** The answers of `promoSources`. */
  loaded: unknown[];
  speech: PetSpokenAnswers;
  isMuted: boolean;
  close: Close;
}

function HomePromo({ loaded, speech, isMuted, close }: Props) {
  const [tab, setTab] = useState(0);
  const [answers, setAnswers] = useState(loaded);
  const promo = readPromo(answers);
  // Empty if the dialog is muted or the tab has no speech. The effect below then stops what is
  // playing and starts nothing.
  const audio = isMuted ? '' : (promo.speech[tab] ?? '');
  // One set for the lifetime of the dialog, changed in place because nothing drawn depends on it.
  // It holds the audio itself, not the tab's number, so speech that arrives late with a fetched
  // answer still gets its turn.
  const [played] = useState(() => new Set<string>());
  useEffect(() => {
    // Comes before the check, so that the speech of the previous tab also ends when the new one
    // has none or has already played.
    speech.stopSpeechOutput();
    if (!audio || played.has(audio)) return;
    // Noted before the promise settles: coming back to this tab in the meantime must not start the
    // same audio twice.
    played.add(audio);
    speech.playBase64Audio(audio).then((isPlayed) => {
      // For example because the voice is off. Then it may play when this tab is chosen again.
      if (!isPlayed) played.delete(audio);
    });
  }, [speech, audio, played]);
  const choose = async (next: number) => {
    // The tab changes at once and shows its empty text until a missing answer arrives.
    setTab(next);
    // Its answer is missing if the server couldn't be reached.
    if (answers[next]) return;
    const answer = await promoSources[next]?.();
    // Works on the latest state, since other answers may have come during the wait, and keeps one
    // that is already there. `with` makes a new array, which React needs to notice the change. It
    // throws for an index beyond the end, so `loaded` must have a place for each tab, even for an
    // answer that failed.
    setAnswers((known) => known.with(next, known[next] || answer));
  };
  return (
    <div className={css.veil} role="dialog" aria-label="为您推荐">
      <div className={css.promo}>
        <img className={css.mascot} src={mascot} alt="" />
        <button type="button" className={`reach ${css.close}`} aria-label="关闭" onClick={() => close()}>
          ×
        </button>
        <div className={css.card}>
          <Tabs words={['爆款商品', '推荐']} chosen={tab} onChoose={choose} />
          {tab === 0 ? <Products promo={promo} /> : <Posts promo={promo} />}
        </div>
      </div>
    </div>
  );
}

/**
 * Rows and products belong together by position: tapping the third row sets `chosen` to 2 and
 * offers `products[2]`. If there are fewer products than categories, the banner shows its empty
 * text instead. Changing tabs unmounts this component, so the choice starts at the first row
 * again.
 */
function Products({ promo: { categories, products } }: { promo: Promo }) {
  const [chosen, setChosen] = useState(0);
  const product = products[chosen];
  return (
    <>
      {categories.map(({ image, title, score, distance }, i) => (
        <Row
          key={title}
          image={image}
          title={title}
          facts={[score, distance]}
          isChosen={i === chosen}
          onTap={() => setChosen(i)}
        />
      ))}
      <div className={css.banner}>
        {product ? (
          <Banner
            above={product.reason}
            title={product.title}
            image={product.image}
            onTap={() => openProduct(product)}
          >
            <b className="num">{product.priceText}</b>
          </Banner>
        ) : (
          <p className={css.none}>暂无推荐商品</p>
        )}
      </div>
    </>
  );
}

function openProduct({ productId, tenantId, shopName, title, image, priceText: price }: PromoProduct) {
  const product = mallProduct({ productId, tenantId, shopName, title, image, price });
  // Only a positive id leads to a page; any other gets a message instead.
  if (productId > 0) nav.push('/mall/group-detail', { product });
  else toast('商品详情暂不可用');
}

/**
 * `chosen` is also the key of the carousel, so tapping another row replaces it with a new one that
 * starts at that post. Swiping doesn't report back and leaves the marked row as it is.
 */
function Posts({ promo: { posts } }: { promo: Promo }) {
  const [chosen, setChosen] = useState(0);
  return (
    <>
      {posts.map(({ id, author, coverUrl, titleText, authorNameText, publishDateText }, i) => (
        <Row
          key={id}
          image={author.avatar || coverUrl}
          title={titleText}
          facts={[authorNameText, publishDateText]}
          isChosen={i === chosen}
          onTap={() => setChosen(i)}
        />
      ))}
      <div className={css.banner}>
        {posts.length > 0 ? (
          <Carousel key={chosen} start={chosen} dots="below">
            {posts.map((post) => (
              <Banner
                key={post.id}
                above={post.authorNameText}
                title={post.titleText}
                image={post.coverUrl}
                onTap={() => openPromoted(post)}
              />
            ))}
          </Carousel>
        ) : (
          <p className={css.none}>暂无推荐动态</p>
        )}
      </div>
    </>
  );
}

function openPromoted({ id, isVideo }: Promo['posts'][number]) {
  if (id) openPost({ id, type: isVideo ? 2 : 1 });
  else toast('社区详情暂不可用');
}

interface RowProps {
  image: string;
  title: string;
  /**
   * Empty ones are skipped: a score with an empty distance gives a single fact.
   */
  facts: string[];
  isChosen: boolean;
  onTap: () => void;
}

const Row = ({ image, title, facts, isChosen, onTap }: RowProps) => (
  <button type="button" className={css.row} aria-pressed={isChosen} onClick={onTap}>
    <NetImage url={image} width={16} height={16} />
    <span className="grow cut">{title}</span>
    {facts.map(
      (fact) =>
        fact && (
          <small key={fact} className="cut">
            {fact}
          </small>
        ),
    )}
  </button>
);

interface BannerProps {
  above: string;
  title: string;
  image: string;
  onTap: () => void;
  /**
   * Stands between the picture and the button. Products put their price here, posts leave it out.
   */
  children?: ReactNode;
}

const Banner = ({ above, title, image, onTap, children }: BannerProps) => (
  <div className={css.offer}>
    <small className="cut">{above}</small>
    <strong className="cut">{title}</strong>
    <NetImage url={image} width="100%" height={126} />
    {children}
    <button type="button" className="btn low wide" onClick={onTap}>
      选它
    </button>
  </div>
);
