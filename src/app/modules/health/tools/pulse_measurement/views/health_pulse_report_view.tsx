import type { ReactNode } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ProgressRing } from '@/app/core/widgets/progress_ring';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import type { PulseHand, PulseSection } from '@/app/data/models/health/pulse_report';
import fine from '@/assets/images/health_sign_fine.svg?raw';
import off from '@/assets/images/health_sign_off.svg?raw';
import { HealthPulseReportController } from '../controllers/health_pulse_report_controller';
import { MeridianBarChart } from '../widgets/meridian_bar_chart';
import css from './health_pulse_report_view.module.css';

export function HealthPulseReportView() {
  const { title, physique, time, score, sections } = useController(HealthPulseReportController).report;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="脉诊报告" />
      <ScrollView className={`grow ${css.stack}`}>
        <section className={`panel ${css.score}`}>
          <ProgressRing part={(score ?? 0) / 100} size={84}>
            <b className="num">{score === undefined ? '--' : Math.round(score)}</b>
          </ProgressRing>
          <div className="grow">
            <h2 className="cut">{title}</h2>
            {physique && <p>{physique}</p>}
          </div>
        </section>
        {time && (
          <p className={css.when}>
            测量时间：<span className="num">{time}</span>
          </p>
        )}
        {sections.map((section, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a report never changes, and titles repeat
          <section key={i} className={`panel ${css.block}`}>
            <h2>{section.title}</h2>
            {content(section)}
            {section.tips && <p className={css.tips}>{section.tips}</p>}
          </section>
        ))}
      </ScrollView>
    </div>
  );
}

function content(section: PulseSection): ReactNode {
  switch (section.kind) {
    case 'text':
      return section.text && <p>{section.text}</p>;
    case 'signs':
      return (
        <dl className={css.signs}>
          {section.signs.map(({ name, text, isFine }) => (
            <div key={name} data-fine={isFine}>
              <dt>{name}</dt>
              <dd>{text}</dd>
              <Icon svg={isFine ? fine : off} label={isFine ? '正常' : '请留意'} />
            </div>
          ))}
        </dl>
      );
    case 'hands':
      return section.hands.map((hand) => <Hand key={hand.name} hand={hand} />);
    case 'names':
      return (
        <ul className={css.chips}>
          {section.names.map((name) => (
            <li key={name}>{name}</li>
          ))}
        </ul>
      );
    case 'values':
      return (
        <dl className={`num ${css.values}`}>
          {section.values.map(({ name, value }) => (
            <div key={name}>
              <dt>{name}</dt>
              <dd>{value ?? '--'}</dd>
            </div>
          ))}
        </dl>
      );
    case 'bars':
      return <MeridianBarChart bars={section.bars} />;
    case 'plan':
      return section.methods.map(({ name, lines }) => (
        <div key={name} className={css.method}>
          <h3>{name}</h3>
          {lines.map((line) => (
            <p key={line}>{line}</p>
          ))}
        </div>
      ));
  }
}

const Hand = ({ hand: { name, positions } }: { hand: PulseHand }) => (
  <div className={css.hand}>
    <h3>{name}</h3>
    {positions.map((position) => (
      <div key={position.name}>
        <h4>{position.name}</h4>
        <ul>
          {position.metrics.map(({ text, note }) => (
            <li key={text} data-noted={note !== ''}>
              {text}
              {note && <small>{note}</small>}
            </li>
          ))}
        </ul>
      </div>
    ))}
  </div>
);
