import nobody from '@/assets/images/ic_no_social_assist.webp';

export const NoSocialAssist = ({ text }: { text: string }) => (
  <div className="state">
    <img src={nobody} alt="" />
    {text}
  </div>
);
