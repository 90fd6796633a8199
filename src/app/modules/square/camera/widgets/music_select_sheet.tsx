import { observer } from 'mobx-react-lite';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import type { MusicModel } from '@/app/data/models/music_model';
import keep from '@/assets/images/favorite.svg?raw';
import kept from '@/assets/images/favorite_fill.svg?raw';
import scissors from '@/assets/images/square_music_cut.svg?raw';
import { type MusicLibrary, musicTabs } from '../controllers/music_library';
import { FilmMusic } from '../film_music';
import { showMusicCutSheet, timeText } from './music_cut_sheet';
import css from './music_select_sheet.module.css';

interface Choice {
  /** Undefined if the film keeps its own sound. */
  music?: FilmMusic;
}

/** Lets the resident choose a piece, a part of one or no music; undefined when the sheet is closed without a choice. */
export const askMusic = (library: MusicLibrary, chosen?: MusicModel): Promise<Choice | undefined> =>
  nav.sheet<Choice>((close) => <MusicSelectSheet library={library} chosen={chosen} close={close} />);

interface Props {
  library: MusicLibrary;
  chosen?: MusicModel;
  close: Close<Choice>;
}

const MusicSelectSheet = observer(function MusicSelectSheet({ library, chosen, close }: Props) {
  const { search, tab, shown, isFound, switchMusicTab, searchMusic } = library;
  const cut = async (piece: MusicModel) => {
    const music = await showMusicCutSheet(piece);
    if (music) close({ music });
  };
  return (
    <div className={css.sheet}>
      <i className={css.handle} />
      <div className={css.search}>
        <SearchLine
          controller={search}
          hintText="搜索歌名/歌手/歌词/情绪"
          onSearch={searchMusic}
          look="gray"
        />
      </div>
      <div className={css.tabs} role="tablist">
        {musicTabs.map((name, i) => (
          <button
            key={name}
            type="button"
            className="reach"
            role="tab"
            aria-selected={i === tab}
            onClick={() => switchMusicTab(i)}
          >
            {name}
          </button>
        ))}
      </div>
      {chosen && (
        <button type="button" className={`press ${css.none}`} onClick={() => close({})}>
          不使用音乐，保留原声
        </button>
      )}
      <ScrollView key={tab} className="grow" onRefresh={library.refresh}>
        <InfiniteList
          list={shown}
          shows={isFound}
          columns={1}
          gap={0}
          empty={<EmptyState text="暂无音乐" />}
          errorTexts={{ retryText: '轻触重试' }}
          itemBuilder={(music) => (
            <div className={css.piece} data-chosen={music.id === chosen?.id}>
              <button type="button" className="press" onClick={() => close({ music: new FilmMusic(music) })}>
                <MusicCover piece={music} />
                <span>
                  <b>
                    <span className="cut">{music.name}</span>
                    {music.id === chosen?.id && <PlayingBars />}
                  </b>
                  <small className="num">
                    <span className="cut">{music.author}</span> · {timeText(music.seconds)}
                  </small>
                </span>
              </button>
              <button
                type="button"
                className={css.tool}
                aria-label={`剪辑${music.name}`}
                onClick={() => cut(music)}
              >
                <Icon svg={scissors} />
              </button>
              <button
                type="button"
                className={css.tool}
                aria-label={`收藏${music.name}`}
                aria-pressed={music.isFavorite}
                onClick={() => library.onMusicCollect(music)}
              >
                {music.isFavorite ? <Icon svg={kept} color="var(--teal)" /> : <Icon svg={keep} />}
              </button>
            </div>
          )}
        />
      </ScrollView>
    </div>
  );
});

const coverColors = ['#82BECD', '#EEA994', '#A4B7E7', '#99CFAC', '#DEB887'];

/** Pieces without a picture get a colour, always the same one for the same piece. */
const MusicCover = ({ piece: { id, image } }: { piece: MusicModel }) => {
  const sum = [...id].reduce((all, letter) => all + letter.charCodeAt(0), 0);
  return (
    <span className={css.cover} style={{ backgroundColor: coverColors[sum % coverColors.length] }}>
      {image.trim() && <NetImage url={image} width="100%" height="100%" />}
    </span>
  );
};

/** Marks the piece that is chosen for the film. */
const PlayingBars = () => (
  <i className={css.bars} aria-hidden="true">
    <i />
    <i />
    <i />
    <i />
  </i>
);
